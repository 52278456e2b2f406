import { scanFromURLAsync } from 'expo-camera';
import { withTimeout } from '@/foundation/flow/withTimeout';

const LIMIT_MS = 12_000;

/** The text of the QR code in a picture; null when none can be read. */
export async function decodeQrFromAlbumSelection(uri: string): Promise<string | null> {
  const [found] = await withTimeout(scanFromURLAsync(uri, ['qr']), LIMIT_MS).catch(() => []);
  return found?.data || null;
}
