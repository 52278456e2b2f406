import { useEffect } from 'react';
import { useDeviceState } from '../../stores/deviceState';
import { tellOfCamera, tellOfMicrophone } from '../closedDevices';

/** The host sees and hears themselves as soon as the form is there. What comes of the devices is the page's. */
export function useOwnDevices(): void {
  const { openLocalCamera, openLocalMicrophone } = useDeviceState();
  useEffect(() => {
    // They open one after the other. Whoever goes back meanwhile closes both: neither may be asked for later.
    void openLocalCamera({ isFront: true, onError: tellOfCamera });
    void openLocalMicrophone({ onError: tellOfMicrophone });
  }, [openLocalCamera, openLocalMicrophone]);
}
