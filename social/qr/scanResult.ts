import type { PlainTextKey } from '@/foundation/i18n/texts';
import {
  isOwnProfileQrPayload,
  parseEvmAddressFromScan,
  parseGroupIDFromScan,
  parseUserIDFromScan,
  type QrViewer,
} from '@/social/qr/qrPayloadCodec';

export type ScanResult =
  { kind: 'address' | 'group' | 'user'; value: string } | { kind: 'nothing'; why: PlainTextKey };

/** Codes of ours count wherever they belong. Whatever else a camera passes over is no reason to stop. */
export const isRelevantScan = (result: ScanResult): boolean =>
  result.kind !== 'nothing' ||
  result.why === 'scanQR.selfQr' ||
  result.why === 'scanQR.isWalletAddress';

/** What a scanned text stands for. A group is looked for first: its code reads as a user too. */
export function parseScannedText(
  text: string,
  viewer: QrViewer,
  wantsAddress: boolean,
): ScanResult {
  if (wantsAddress) {
    const address = parseEvmAddressFromScan(text);
    return address
      ? { kind: 'address', value: address }
      : { kind: 'nothing', why: 'scanQR.invalidAddress' };
  }
  // As the page "Receive" shows it; nobody has such an id.
  if (/^(ethereum:)?0x[0-9a-f]{40}\b/i.test(text.trim())) {
    return { kind: 'nothing', why: 'scanQR.isWalletAddress' };
  }
  const group = parseGroupIDFromScan(text);
  if (group) return { kind: 'group', value: group };
  if (isOwnProfileQrPayload(text, viewer)) return { kind: 'nothing', why: 'scanQR.selfQr' };
  const user = parseUserIDFromScan(text);
  return user ? { kind: 'user', value: user } : { kind: 'nothing', why: 'scanQR.invalidCode' };
}
