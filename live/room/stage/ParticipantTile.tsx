import { StyleSheet, Text, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { typography } from '@/foundation/theme/tokens';
import { VideoTrackView } from '@/platform/rooms/VideoTrackView';
import type { VideoTrack } from '@/platform/rooms/rooms.types';
import { liveColors } from '@/live/liveColors';

export interface StageEntry {
  /** The person's id. */
  key: string;
  /** Its first letter stands for the picture while the camera is off. */
  name: string;
  /** Calls the user "Me". */
  label: string;
  isLocal: boolean;
  picture: VideoTrack;
  isOff: boolean;
}

interface ParticipantTileProps {
  entry: StageEntry;
  isMirrored: boolean;
  /** A small one over the picture, with a name on it. */
  isAbove?: boolean;
}

/** A person's video, or their name while the camera is off. */
export function ParticipantTile({ entry, isMirrored, isAbove = false }: ParticipantTileProps) {
  const t = useTexts();
  const { name, label, picture, isOff } = entry;
  return (
    <View style={[StyleSheet.absoluteFill, styles.tile]}>
      {isOff ? (
        <Text aria-label={label} style={[styles.letter, isAbove && styles.smallLetter]}>
          {[...name][0] ?? '?'}
        </Text>
      ) : (
        <VideoTrackView picture={picture} isMirrored={isMirrored} isAbove={isAbove} />
      )}
      {isAbove && (
        <Text numberOfLines={2} maxFontSizeMultiplier={1.15} style={styles.label}>
          {label}
          {t('live.linkmic.tapToZoom')}
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  tile: { alignItems: 'center', justifyContent: 'center', backgroundColor: liveColors.rest },
  letter: { color: liveColors.text, fontSize: 88, lineHeight: 104, fontWeight: '700' },
  smallLetter: { fontSize: 36, lineHeight: 44 },
  label: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    paddingHorizontal: 8,
    paddingVertical: 4,
    backgroundColor: liveColors.shade,
    color: liveColors.text,
    ...typography.tiny,
  },
});
