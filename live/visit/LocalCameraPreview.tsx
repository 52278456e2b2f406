import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { typography } from '@/foundation/theme/tokens';
import { Icon } from '@/foundation/ui/Icon';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { VideoTrackView } from '@/platform/rooms/VideoTrackView';
import type { LocalMedia } from '@/platform/rooms/rooms.types';
import { liveColors } from '@/live/liveColors';

interface LocalCameraPreviewProps {
  media: LocalMedia | null;
  hideLabel?: boolean;
}

/** The preview of the user's own camera. */
export function LocalCameraPreview({ media, hideLabel }: LocalCameraPreviewProps) {
  const t = useTexts();
  const picture = media?.picture;
  return (
    <View style={[StyleSheet.absoluteFill, styles.box]}>
      {picture && <VideoTrackView picture={picture} isMirrored />}
      {!media && (
        <>
          <ActivityIndicator color={liveColors.text} />
          <Text style={styles.text}>{t('live.anchor.openingCamera')}</Text>
        </>
      )}
      {media && !picture && !hideLabel && (
        <>
          <Icon name="videocam-off-outline" size={28} color={liveColors.quiet} />
          <Text style={styles.text}>{t('live.anchor.cameraPermission')}</Text>
        </>
      )}
      {picture && !hideLabel && (
        <Text {...SNUG_TEXT} style={styles.label}>
          {t('live.linkmic.me')}
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  box: {
    alignItems: 'center',
    justifyContent: 'center',
    gap: 10,
    backgroundColor: liveColors.rest,
  },
  text: { paddingHorizontal: 32, color: liveColors.quiet, ...typography.base, textAlign: 'center' },
  label: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    paddingHorizontal: 14,
    paddingVertical: 8,
    backgroundColor: liveColors.shade,
    color: liveColors.text,
    ...typography.small,
  },
});
