import { useEffect } from 'react';
import { t } from '@/foundation/i18n/texts';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { useDeviceState } from '../../stores/deviceState';

/** The host sees and hears themselves as soon as the form is there. What comes of the devices is the page's. */
export function useOwnDevices(): void {
  const { openLocalCamera, openLocalMicrophone } = useDeviceState();
  useEffect(() => {
    const open = async () => {
      await openLocalCamera({
        isFront: true,
        onError: () => showToast({ type: 'error', text1: t('live.anchor.cameraPermission') }),
      });
      // One question of the system after the other.
      await openLocalMicrophone();
    };
    void open();
  }, [openLocalCamera, openLocalMicrophone]);
}
