import type { Translate } from '@/foundation/i18n/texts';
import { formatAttachmentSize } from './fileSize';
import type { ChatFileTransferState } from './fileTransfers';

/** What a card says about a download; without `percent` nobody knows how much is to come. */
export function transferProgress(
  { status, receivedBytes, totalBytes }: ChatFileTransferState,
  t: Translate,
): { percent?: number; text: string } {
  if (status === 'completed') return { percent: 100, text: t('chatFile.downloaded') };
  const percent =
    totalBytes > 0
      ? Math.max(0, Math.min(99, Math.floor((receivedBytes / totalBytes) * 100)))
      : undefined;
  if (status === 'failed') return { percent, text: t('chatFile.tapToRetry') };
  if (percent !== undefined) {
    return { percent, text: t('chatFile.downloading', { progress: `${percent}%` }) };
  }
  return { text: t('chatFile.downloadingSize', { size: formatAttachmentSize(receivedBytes) }) };
}
