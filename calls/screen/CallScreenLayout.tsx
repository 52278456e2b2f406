import { LinearGradient } from 'expo-linear-gradient';
import { StatusBar } from 'expo-status-bar';
import { StyleSheet, Text, View } from 'react-native';
import { minimizeLiveKitCallOverlay } from '@/calls/callOverlay';
import type { CallSessionState, CallSession } from '@/calls/session/callSession';
import { createStore, useStore } from '@/foundation/flow/store';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { fixedColors, typography } from '@/foundation/theme/tokens';
import { Icon } from '@/foundation/ui/Icon';
import { useCover } from '@/foundation/ui/layers/cover';
import { useAppSafeAreaInsets } from '@/foundation/ui/page/safeArea';
import { Tappable } from '@/foundation/ui/Tappable';
import { Layer } from '@/platform/device/Layer';
import type { RoomState } from '@/platform/rooms/rooms.types';
import { AudioCallStage } from './AudioCallStage';
import { CallMediaBody } from './CallMediaBody';
import { ControlButton } from './ControlButton';
import { InRoomControls } from './InRoomControls';
import { callColors } from './callColors';
import { useElapsed } from './useElapsed';

interface CallScreenLayoutProps {
  session: CallSession;
  peerLabel: string;
  avatar?: string;
  connectedAt: number | null;
}

const NOWHERE = createStore<RoomState | null>(null);

/** The problem to show: a lost connection, or the other person's muted microphone. */
function useNote(room: RoomState | null, peerLabel: string): string {
  const t = useTexts();
  const peer = room?.others[0];
  if (room?.connectionState === 'returning') return t('call.returning');
  if (peer?.isAway) return t('call.peerReturning', { peer: peerLabel });
  if (peer && !peer.isMicrophoneOn && room?.connectionState === 'here') {
    return t('call.peerMuted', { peer: peerLabel });
  }
  return '';
}

export function CallScreenLayout({
  session,
  peerLabel,
  avatar,
  connectedAt,
}: CallScreenLayoutProps) {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const { resolvedScheme } = useAppTheme();
  const { top, bottom } = useAppSafeAreaInsets();
  const now = useStore(session.now);
  const room = useStore<RoomState | null>(now.room?.now ?? NOWHERE);
  const duration = useElapsed(connectedAt);
  const note = useNote(room, peerLabel);
  useCover();

  const isInRoom = now.phase === 'active' && now.room !== null && room !== null;
  const hasPictures = isInRoom && now.isVideo;
  const isTalking = now.phase === 'active' && connectedAt !== null;
  const subtitle = isTalking
    ? t('livekitCall.audioCallDuration', { duration })
    : now.phase === 'ended'
      ? t('call.hangup')
      : t(now.statusLine);
  const color = hasPictures ? callColors.text : v9.textTitle;
  return (
    <Layer isLeaving={false} onBack={() => now.phase !== 'ended' && minimizeLiveKitCallOverlay()}>
      <StatusBar style={hasPictures || resolvedScheme === 'dark' ? 'light' : 'dark'} />
      <View
        style={[styles.screen, { backgroundColor: hasPictures ? callColors.ground : v9.bgPage }]}
      >
        {hasPictures && now.room ? (
          <CallMediaBody
            room={now.room}
            me={room.me}
            peer={room.others[0]}
            peerLabel={peerLabel}
            avatar={avatar}
            topInset={top + 12}
            isFrontCamera={now.facing === 'front'}
          />
        ) : (
          <AudioCallStage
            peerLabel={peerLabel}
            avatar={avatar}
            subtitle={subtitle}
            isClock={isTalking}
            note={isInRoom ? note : ''}
          />
        )}
        {now.phase !== 'ended' && (
          <Tappable
            aria-label={t('call.minimise')}
            onPress={minimizeLiveKitCallOverlay}
            style={[
              styles.collapse,
              { top: top + 8, backgroundColor: hasPictures ? callColors.pill : v9.bgCard },
            ]}
          >
            <Icon name="chevron-down" color={color} />
          </Tappable>
        )}
        <View pointerEvents="box-none" style={hasPictures && styles.overPicture}>
          {hasPictures && (
            <LinearGradient
              pointerEvents="none"
              colors={['transparent', fixedColors.deepVeil]}
              style={StyleSheet.absoluteFill}
            />
          )}
          {hasPictures && note !== '' && (
            <View pointerEvents="none" style={styles.notice}>
              <Text aria-live="polite" style={styles.noticeText}>
                {note}
              </Text>
            </View>
          )}
          <View style={[styles.controls, { paddingBottom: Math.max(bottom, 16) + 8 }]}>
            <Controls
              session={session}
              now={now}
              isMicrophoneOn={isInRoom ? room.me.isMicrophoneOn : null}
            />
          </View>
        </View>
      </View>
    </Layer>
  );
}

interface ControlsProps {
  session: CallSession;
  now: CallSessionState;
  /** Null before there is a room. */
  isMicrophoneOn: boolean | null;
}

function Controls({ session, now, isMicrophoneOn }: ControlsProps) {
  const t = useTexts();
  if (isMicrophoneOn !== null) {
    return <InRoomControls session={session} now={now} isMicrophoneOn={isMicrophoneOn} />;
  }
  if (now.phase === 'ended' || now.phase === 'active') return null;
  if (now.phase === 'ringing' && session.target.mode === 'incoming') {
    return (
      <>
        <ControlButton
          danger
          icon="close"
          label={t('call.decline')}
          onPress={() => void session.hangUp()}
        />
        <ControlButton success icon="call" label={t('call.accept')} onPress={session.accept} />
      </>
    );
  }
  return (
    <ControlButton
      danger
      rotate
      icon="call"
      label={t('call.cancel')}
      onPress={() => void session.hangUp()}
    />
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  collapse: {
    position: 'absolute',
    left: 12,
    width: 44,
    height: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
  },
  notice: { marginHorizontal: 16, marginBottom: 20, alignItems: 'center' },
  noticeText: {
    paddingHorizontal: 14,
    paddingVertical: 7,
    borderRadius: 16,
    overflow: 'hidden',
    color: callColors.text,
    backgroundColor: callColors.pill,
    ...typography.base,
    textAlign: 'center',
  },
  overPicture: { position: 'absolute', left: 0, right: 0, bottom: 0, paddingTop: 48 },
  controls: {
    minHeight: 96,
    flexDirection: 'row',
    alignItems: 'flex-start',
    justifyContent: 'space-evenly',
  },
});
