import { useEffect, useState } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { useStore } from '@/foundation/flow/store';
import { useTexts } from '@/foundation/i18n/texts';
import { typography } from '@/foundation/theme/tokens';
import { useAppSafeAreaInsets } from '@/foundation/ui/page/safeArea';
import type { RoomParticipant, VideoTrack } from '@/platform/rooms/rooms.types';
import { Icon } from '@/foundation/ui/Icon';
import { liveColors } from '@/live/liveColors';
import { liveDisplayName } from '@/live/liveWords';
import type { LiveRoom } from '@/live/room/liveRoom';
import { ParticipantTile, type StageEntry } from './ParticipantTile';
import { stagePlaces } from './stagePlaces';

interface LiveLinkmicStageProps {
  room: LiveRoom;
  /** Shown in place of the user's own camera until it is in the room. */
  localPreviewTrack?: VideoTrack | null;
}

/** The pictures of everybody on camera: one fills the screen, the others stand in a row above. */
export function LiveLinkmicStage({ room, localPreviewTrack }: LiveLinkmicStageProps) {
  const t = useTexts();
  const { top } = useAppSafeAreaInsets();
  const { me: inRoom, others } = useStore(room.connection.now);
  const me =
    localPreviewTrack && !inRoom.picture
      ? { ...inRoom, picture: localPreviewTrack, isCameraOn: !localPreviewTrack.isMuted }
      : inRoom;
  const role = useStore(room.role);
  const facing = useStore(room.avControls.facing);
  const isCameraOn = useStore(room.avControls.areOn, ({ camera }) => camera);
  const [chosen, setChosen] = useState<string | null>(null);
  const entryOf = (person: RoomParticipant, isLocal: boolean): StageEntry[] => {
    const { id, picture } = person;
    if (!picture) return [];
    const name = isLocal
      ? room.ownName
      : liveDisplayName(person.name || id, t('live.common.guest'));
    const label = isLocal ? t('live.linkmic.me') : name;
    return [{ key: id, isLocal, picture, isOff: !person.isCameraOn, name, label }];
  };
  // The host first, then by the order of their coming.
  const isHost = ({ id }: RoomParticipant) => id === room.session.anchorImUserId;
  const inOrder = [...others.filter(isHost), ...others.filter((person) => !isHost(person))];
  const entries = [...entryOf(me, true), ...inOrder.flatMap((person) => entryOf(person, false))];
  const preferLocalAsMain = role !== 'viewer';
  const { main, strip, isChosen } = stagePlaces(entries, { preferLocalAsMain, chosen });
  // A person who leaves and comes back doesn't keep the large picture.
  if (chosen !== null && !isChosen) setChosen(null);
  const mainKey = main?.key;
  const remotes = inOrder.flatMap(({ id, picture }) => (picture ? [id] : [])).join('\n');
  useEffect(() => {
    for (const id of remotes.split('\n')) if (id) room.connection.requestVideoSize(id, 'large');
  }, [remotes, room.connection]);

  if (!main) {
    return (
      <View style={[StyleSheet.absoluteFill, styles.stage, styles.middle]}>
        {role === 'host' && !isCameraOn ? (
          <Icon name="videocam-off-outline" size={28} color={liveColors.quiet} />
        ) : (
          <Text aria-live="polite" style={styles.waiting}>
            {t('live.linkmic.waitingVideo')}
          </Text>
        )}
      </View>
    );
  }
  return (
    <View style={[StyleSheet.absoluteFill, styles.stage]}>
      <Pressable
        aria-hidden
        disabled={!isChosen}
        onPress={() => setChosen(null)}
        style={StyleSheet.absoluteFill}
      >
        <ParticipantTile
          key={mainKey}
          entry={main}
          isMirrored={main.isLocal && facing === 'front'}
        />
      </Pressable>
      {strip.length > 0 && (
        <ScrollView
          horizontal
          showsHorizontalScrollIndicator={false}
          style={[styles.strip, { top: top + (preferLocalAsMain ? 132 : 86) }]}
          contentContainerStyle={styles.tiles}
        >
          {strip.map((entry) => (
            <Pressable
              key={entry.key}
              role="button"
              aria-label={entry.label + t('live.linkmic.tapToZoom')}
              onPress={() => setChosen(entry.key)}
              style={styles.tile}
            >
              <ParticipantTile
                entry={entry}
                isAbove
                isMirrored={entry.isLocal && facing === 'front'}
              />
            </Pressable>
          ))}
        </ScrollView>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  stage: { backgroundColor: liveColors.ground },
  middle: { alignItems: 'center', justifyContent: 'center' },
  waiting: { color: liveColors.quiet, ...typography.body },
  strip: { position: 'absolute', left: 0, right: 0, height: 150 },
  tiles: { gap: 8, paddingHorizontal: 12 },
  tile: {
    width: 150,
    height: 150,
    borderRadius: 14,
    borderWidth: 1,
    borderColor: liveColors.quiet,
    overflow: 'hidden',
  },
});
