import { t as say, useTexts } from '@/foundation/i18n/texts';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { MirrorType } from '@/platform/liveRooms/codes';
import { offeredEffects } from '@/platform/liveRooms/offeredEffects';
import { runLiveOperation } from '@/live/seated/stores/runLiveOperation';
import { useDeviceState } from '@/live/seated/stores/deviceState';
import type { SeatTool } from '@/live/seated/pages/room/LiveStreamActionPanel';

/** Tools that only the host has: beauty, sound and network. */
export function useHostTools(
  openPanel: (panel: 'beauty' | 'sound' | 'network') => void,
): SeatTool[] {
  const t = useTexts();
  const { isFrontCamera, localMirrorType, switchCamera, switchMirror } = useDeviceState();
  const mirror = () => {
    if (isFrontCamera === false) {
      return showToast({ type: 'info', text1: say('seated.anchor.frontCameraOnly') });
    }
    const isOff = localMirrorType === MirrorType.DISABLE;
    return runLiveOperation(switchMirror, {
      mirrorType: isOff ? MirrorType.ENABLE : MirrorType.DISABLE,
    });
  };
  const beauty: SeatTool = {
    key: 'beauty',
    icon: 'sparkles-outline',
    label: t('seated.anchor.beauty'),
    run: () => openPanel('beauty'),
  };
  const sound: SeatTool = {
    key: 'sound',
    icon: 'musical-notes-outline',
    label: t('seated.anchor.audioEffect'),
    run: () => openPanel('sound'),
  };
  return [
    ...(offeredEffects.beauty ? [beauty] : []),
    ...(offeredEffects.sound ? [sound] : []),
    {
      key: 'flip',
      icon: 'camera-reverse-outline',
      label: t('seated.anchor.flip'),
      run: () => runLiveOperation(switchCamera, { isFront: isFrontCamera === false }),
    },
    { key: 'mirror', icon: 'contrast-outline', label: t('seated.anchor.mirror'), run: mirror },
    {
      key: 'network',
      icon: 'speedometer-outline',
      label: t('seated.anchor.dashboard'),
      run: () => openPanel('network'),
    },
  ];
}
