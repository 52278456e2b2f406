import { StyleSheet, View } from 'react-native';
import { useStore } from '@/foundation/flow/store';
import { phraseText, useTexts, type PlainTextKey } from '@/foundation/i18n/texts';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import type { LiveRoom } from '@/live/room/liveRoom';
import { RoundAction } from './RoundAction';

interface DeviceRowProps {
  room: LiveRoom;
  /** Only for the host. */
  onManage?(): void;
}

const alertDeviceFailure = (why: PlainTextKey) => (error: unknown) => {
  console.warn('[LiveKitLive] device', error);
  showThemedAlert({ message: phraseText(why) });
};
const alertCameraFailure = alertDeviceFailure('live.anchor.cameraPermission');
const alertMicrophoneFailure = alertDeviceFailure('live.anchor.microphonePermission');

/** The camera and microphone buttons for people on air. */
export function DeviceRow({ room, onManage }: DeviceRowProps) {
  const t = useTexts();
  const { avControls } = room;
  const { microphone: isMicOn, camera: isCameraOn } = useStore(avControls.areOn);
  return (
    <View pointerEvents="box-none" style={styles.row}>
      <RoundAction
        icon={isMicOn ? 'mic' : 'mic-off'}
        label={t(isMicOn ? 'live.chrome.mute' : 'live.chrome.unmute')}
        onPress={() => avControls.toggleMic().catch(alertMicrophoneFailure)}
      />
      <RoundAction
        icon={isCameraOn ? 'videocam' : 'videocam-off'}
        label={t(isCameraOn ? 'live.chrome.camOff' : 'live.chrome.camOn')}
        onPress={() => avControls.toggleCam().catch(alertCameraFailure)}
      />
      <RoundAction
        icon="camera-reverse"
        label={t('live.chrome.flip')}
        onPress={() => avControls.flipCam().catch(alertCameraFailure)}
      />
      {onManage && <RoundAction icon="people" label={t('live.chrome.manage')} onPress={onManage} />}
    </View>
  );
}

const styles = StyleSheet.create({ row: { flexDirection: 'row' } });
