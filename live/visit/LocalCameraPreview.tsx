import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { type } from '@/foundation/theme/tokens';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { PictureView } from '@/platform/rooms/PictureView';
import type { OwnMedia } from '@/platform/rooms/rooms.types';
import { liveColors } from '../liveColors';

interface LocalCameraPreviewProps {
  media: OwnMedia | null;
  hideLabel?: boolean;
}

/** One's own camera before anybody else sees it. */
export function LocalCameraPreview({ media, hideLabel }: LocalCameraPreviewProps) {
  const t = useTexts();
  const picture = media?.picture;
  return (
    <View style={[StyleSheet.absoluteFill, styles.box]}>
      {picture ? (
        <PictureView picture={picture} isMirrored />
      ) : (
        <>
          <ActivityIndicator color={liveColors.text} />
          <Text style={styles.text}>{t('live.anchor.openingCamera')}</Text>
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
  text: { color: liveColors.quiet, ...type.base },
  label: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    paddingHorizontal: 14,
    paddingVertical: 8,
    backgroundColor: liveColors.shade,
    color: liveColors.text,
    ...type.small,
  },
});
