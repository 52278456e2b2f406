import type { Translate } from '@/foundation/i18n/texts';
import { formatAttachmentSize } from './fileSize';
import type { ChatFileTransferState } from './fileTransfers';

/** The progress text of a download; without `percent` while the total size is unknown. */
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
