import type { CallSessionState, CallSession } from '@/calls/session/callSession';
import { useTexts } from '@/foundation/i18n/texts';
import { callAudio } from '@/platform/rooms/callAudio';
import { ControlButton } from './ControlButton';

interface InRoomControlsProps {
  session: CallSession;
  now: CallSessionState;
  isMicrophoneOn: boolean;
}

const logFailure = (what: string) => (error: unknown) =>
  console.warn(`[LiveKitCall] ${what}`, error);

export function InRoomControls({ session, now, isMicrophoneOn }: InRoomControlsProps) {
  const t = useTexts();
  const { isVideo, isSpeakerOn } = now;
  const variant = isVideo ? 'dark' : 'light';
  return (
    <>
      <ControlButton
        variant={variant}
        isOn={isMicrophoneOn}
        icon={isMicrophoneOn ? 'mic' : 'mic-off'}
        label={t('livekitCall.mic')}
        onPress={() => void session.toggleMicrophone().catch(logFailure('toggle mute'))}
      />
      {callAudio.hasSpeakerChoice && (
        <ControlButton
          variant={variant}
          isOn={isSpeakerOn}
          icon={isSpeakerOn ? 'volume-high' : 'ear'}
          label={t('livekitCall.speaker')}
          onPress={session.toggleSpeaker}
        />
      )}
      {isVideo ? (
        <ControlButton
          variant={variant}
          icon="camera-reverse"
          label={t('livekitCall.camera')}
          onPress={() => void session.turnCamera().catch(logFailure('flip camera'))}
        />
      ) : (
        <ControlButton
          variant={variant}
          icon="videocam"
          label={t('livekitCall.switchToVideo')}
          onPress={() => void session.switchToVideo()}
        />
      )}
      <ControlButton
        danger
        rotate
        variant={variant}
        icon="call"
        label={t('livekitCall.end')}
        onPress={() => void session.hangUp()}
      />
    </>
  );
}
