import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { shadow, typography } from '@/foundation/theme/tokens';
import { SystemImAvatar } from '@/foundation/ui/people/Avatar';
import { Tappable } from '@/foundation/ui/Tappable';
import { VideoTrackView } from '@/platform/rooms/VideoTrackView';
import type { JoinedRoom, RoomParticipant } from '@/platform/rooms/rooms.types';
import { callColors } from './callColors';

interface CallMediaBodyProps {
  room: JoinedRoom;
  me: RoomParticipant;
  peer: RoomParticipant | undefined;
  peerLabel: string;
  avatar?: string;
  topInset: number;
  isFrontCamera: boolean;
}

const isSeen = (person: RoomParticipant | undefined) =>
  person?.isCameraOn === true && !!person.picture;

/** The other person's video over the whole screen, and the user's own in the corner; a tap swaps the two. */
export function CallMediaBody(props: CallMediaBodyProps) {
  const { room, me, peer, peerLabel, avatar, topInset, isFrontCamera } = props;
  const t = useTexts();
  const [isSwapped, setSwapped] = useState(false);
  const peerId = peer?.id;
  const hasPicture = !!peer?.picture;
  useEffect(() => {
    if (peerId && hasPicture) room.requestVideoSize(peerId, isSwapped ? 'small' : 'large');
  }, [room, peerId, hasPicture, isSwapped]);

  const [large, small] = isSwapped ? [me, peer] : [peer, me];
  const isMirrored = (person: RoomParticipant | undefined) => person === me && isFrontCamera;
  return (
    <View style={styles.ground}>
      {isSeen(large) && large?.picture ? (
        <VideoTrackView picture={large.picture} isMirrored={isMirrored(large)} />
      ) : (
        <View style={styles.placeholder}>
          <SystemImAvatar uri={avatar} name={peerLabel} size={120} />
          <Text style={styles.text}>{t('livekitCall.peerVideo', { peer: peerLabel })}</Text>
        </View>
      )}
      {small?.picture && (
        <Tappable
          aria-label={t('call.swapPictures')}
          onPress={() => setSwapped(!isSwapped)}
          style={[styles.small, { top: topInset }]}
        >
          {isSeen(small) && (
            <VideoTrackView isAbove picture={small.picture} isMirrored={isMirrored(small)} />
          )}
        </Tappable>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  ground: { ...StyleSheet.absoluteFill, backgroundColor: callColors.ground },
  placeholder: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 16 },
  text: { color: callColors.text, ...typography.large },
  small: {
    position: 'absolute',
    right: 16,
    width: 92,
    height: 132,
    borderRadius: 16,
    overflow: 'hidden',
    backgroundColor: callColors.small,
    boxShadow: shadow.high,
  },
});
