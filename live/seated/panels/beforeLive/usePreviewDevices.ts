import { useEffect } from 'react';
import { useDeviceState } from '@/live/seated/stores/deviceState';
import { openDevices } from '@/live/seated/panels/openDevices';

/** Opens the camera and microphone for the preview. The page closes them. */
export function usePreviewDevices(): void {
  const { openLocalCamera, openLocalMicrophone } = useDeviceState();
  useEffect(
    () => void openDevices({ openLocalCamera, openLocalMicrophone }),
    [openLocalCamera, openLocalMicrophone],
  );
}
