import { t, type PlainTextKey } from '@/foundation/i18n/texts';
import { showToast } from '@/foundation/ui/toasts/toasts';
import type { useDeviceState } from '@/live/seated/stores/deviceState';

type Devices = Pick<ReturnType<typeof useDeviceState>, 'openLocalCamera' | 'openLocalMicrophone'>;

/**
 * Opens the camera and microphone. A failure is shown, as the user might not notice that they can't be seen or
 * heard.
 */
export async function openDevices(
  { openLocalCamera, openLocalMicrophone }: Devices,
  withCamera = true,
  withMicrophone = true,
): Promise<void> {
  const missing: PlainTextKey[] = [];
  const miss = (key: PlainTextKey) => ({ onError: () => void missing.push(key) });
  // They open one after the other, but both are requested at once, so that leaving the page closes both.
  await Promise.all([
    withCamera && openLocalCamera({ isFront: true, ...miss('live.anchor.cameraPermission') }),
    withMicrophone && openLocalMicrophone(miss('live.anchor.microphonePermission')),
  ]);
  if (missing.length === 0) return;
  showToast({ type: 'error', text1: missing.map((key) => t(key)).join('\n') });
}
