import { StyleSheet, View } from 'react-native';
import { useStore } from '@/foundation/flow/store';
import { useTexts } from '@/foundation/i18n/texts';
import type { LiveRoom } from '../liveRoom';
import { RoundAction } from './RoundAction';

interface DeviceRowProps {
  room: LiveRoom;
  /** Only for the host. */
  onManage?(): void;
}

const warn = (what: string) => (error: unknown) => console.warn(`[LiveKitLive] ${what}`, error);

/** The camera and the microphone of whoever is on air. */
export function DeviceRow({ room, onManage }: DeviceRowProps) {
  const t = useTexts();
  const isMicOn = useStore(room.line.now, ({ me }) => me.isMicrophoneOn);
  const isCameraOn = useStore(room.line.now, ({ me }) => me.isCameraOn);
  return (
    <View pointerEvents="box-none" style={styles.row}>
      <RoundAction
        icon={isMicOn ? 'mic' : 'mic-off'}
        label={t(isMicOn ? 'live.chrome.mute' : 'live.chrome.unmute')}
        onPress={() => room.toggleMicrophone().catch(warn('toggle mic'))}
      />
      <RoundAction
        icon={isCameraOn ? 'videocam' : 'videocam-off'}
        label={t(isCameraOn ? 'live.chrome.camOff' : 'live.chrome.camOn')}
        onPress={() => room.toggleCamera().catch(warn('toggle cam'))}
      />
      <RoundAction
        icon="camera-reverse"
        label={t('live.chrome.flip')}
        onPress={() => room.flipCamera().catch(warn('flip cam'))}
      />
      {onManage && <RoundAction icon="people" label={t('live.chrome.manage')} onPress={onManage} />}
    </View>
  );
}

const styles = StyleSheet.create({ row: { flexDirection: 'row' } });
