import { t, type PlainTextKey } from '@/foundation/i18n/texts';
import { showToast } from '@/foundation/ui/toasts/toasts';
import type { useDeviceState } from '../stores/deviceState';

type Devices = Pick<ReturnType<typeof useDeviceState>, 'openLocalCamera' | 'openLocalMicrophone'>;

/** Whoever can't be seen or heard has to know it: the picture and the room look the same. */
export async function openDevices(
  { openLocalCamera, openLocalMicrophone }: Devices,
  withCamera = true,
): Promise<void> {
  const missing: PlainTextKey[] = [];
  const miss = (key: PlainTextKey) => ({ onError: () => void missing.push(key) });
  // They open one after the other. Both are asked for at once, so that whoever leaves closes both.
  await Promise.all([
    withCamera && openLocalCamera({ isFront: true, ...miss('live.anchor.cameraPermission') }),
    openLocalMicrophone(miss('live.anchor.microphonePermission')),
  ]);
  if (missing.length === 0) return;
  showToast({ type: 'error', text1: missing.map((key) => t(key)).join('\n') });
}
