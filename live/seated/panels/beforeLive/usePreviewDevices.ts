import { useEffect } from 'react';
import { useDeviceState } from '@/live/seated/stores/deviceState';
import { openDevices } from '../openDevices';

/** The host sees and hears themselves as soon as the form is there. What comes of the devices is the page's. */
export function usePreviewDevices(): void {
  const { openLocalCamera, openLocalMicrophone } = useDeviceState();
  useEffect(
    () => void openDevices({ openLocalCamera, openLocalMicrophone }),
    [openLocalCamera, openLocalMicrophone],
  );
}
