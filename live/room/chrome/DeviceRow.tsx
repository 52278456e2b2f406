import { StyleSheet, View } from 'react-native';
import { useStore } from '@/foundation/flow/store';
import { say, useTexts, type PlainTextKey } from '@/foundation/i18n/texts';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import type { LiveRoom } from '../liveRoom';
import { RoundAction } from './RoundAction';

interface DeviceRowProps {
  room: LiveRoom;
  /** Only for the host. */
  onManage?(): void;
}

const tell = (why: PlainTextKey) => (error: unknown) => {
  console.warn('[LiveKitLive] device', error);
  showThemedAlert({ message: say(why) });
};
const tellOfCamera = tell('live.anchor.cameraPermission');
const tellOfMicrophone = tell('live.anchor.microphonePermission');

/** The camera and the microphone of whoever is on air. */
export function DeviceRow({ room, onManage }: DeviceRowProps) {
  const t = useTexts();
  const { devices } = room;
  const { microphone: isMicOn, camera: isCameraOn } = useStore(devices.areOn);
  return (
    <View pointerEvents="box-none" style={styles.row}>
      <RoundAction
        icon={isMicOn ? 'mic' : 'mic-off'}
        label={t(isMicOn ? 'live.chrome.mute' : 'live.chrome.unmute')}
        onPress={() => devices.toggleMicrophone().catch(tellOfMicrophone)}
      />
      <RoundAction
        icon={isCameraOn ? 'videocam' : 'videocam-off'}
        label={t(isCameraOn ? 'live.chrome.camOff' : 'live.chrome.camOn')}
        onPress={() => devices.toggleCamera().catch(tellOfCamera)}
      />
      <RoundAction
        icon="camera-reverse"
        label={t('live.chrome.flip')}
        onPress={() => devices.flipCamera().catch(tellOfCamera)}
      />
      {onManage && <RoundAction icon="people" label={t('live.chrome.manage')} onPress={onManage} />}
    </View>
  );
}

const styles = StyleSheet.create({ row: { flexDirection: 'row' } });
