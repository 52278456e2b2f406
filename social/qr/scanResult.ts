import type { PlainTextKey } from '@/foundation/i18n/texts';
import {
  isOwnProfileQrPayload,
  parseEvmAddressFromScan,
  parseGroupIDFromScan,
  parseUserIDFromScan,
  type QrViewer,
} from './qrPayloadCodec';

export type ScanResult =
  { kind: 'address' | 'group' | 'user'; value: string } | { kind: 'nothing'; why: PlainTextKey };

/**
 * Whether a scan should react to a code. Our own codes always count; others that the camera passes over are
 * ignored.
 */
export const isRelevantScan = (result: ScanResult): boolean =>
  result.kind !== 'nothing' ||
  result.why === 'scanQR.selfQr' ||
  result.why === 'scanQR.isWalletAddress';

/** The person, group or address in a scanned text. Groups are checked first, since their codes also read as users. */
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
  // A wallet address as on the page "Receive", which is never a user id.
  if (/^(ethereum:)?0x[0-9a-f]{40}\b/i.test(text.trim())) {
    return { kind: 'nothing', why: 'scanQR.isWalletAddress' };
  }
  const group = parseGroupIDFromScan(text);
  if (group) return { kind: 'group', value: group };
  if (isOwnProfileQrPayload(text, viewer)) return { kind: 'nothing', why: 'scanQR.selfQr' };
  const user = parseUserIDFromScan(text);
  return user ? { kind: 'user', value: user } : { kind: 'nothing', why: 'scanQR.invalidCode' };
}
