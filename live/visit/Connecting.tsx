import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { typography } from '@/foundation/theme/tokens';
import { useAppSafeAreaInsets } from '@/foundation/ui/page/safeArea';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { Tappable } from '@/foundation/ui/Tappable';
import type { LocalMedia } from '@/platform/rooms/rooms.types';
import { liveColors } from '@/live/liveColors';
import { LocalCameraPreview } from './LocalCameraPreview';

/** Shown until the live's picture is there, with the way back. */
export function Connecting({ media, onClose }: { media: LocalMedia | null; onClose(): void }) {
  const t = useTexts();
  const { top } = useAppSafeAreaInsets();
  return (
    <View style={styles.page}>
      {media && <LocalCameraPreview media={media} hideLabel />}
      <View style={styles.wait}>
        <ActivityIndicator color={liveColors.text} />
        <Text aria-live="polite" style={styles.text}>
          {t('live.common.connecting')}
        </Text>
      </View>
      <View style={[styles.head, { top: top + 8 }]}>
        <Tappable onPress={onClose} style={styles.close}>
          <Text {...SNUG_TEXT} style={styles.text}>
            {t('live.common.close')}
          </Text>
        </Tappable>
        <Text role="heading" {...SNUG_TEXT} style={styles.title}>
          {t('live.common.live')}
        </Text>
        <View style={styles.close} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: liveColors.ground },
  wait: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 12,
    // Keeps the text readable on any picture.
    backgroundColor: liveColors.shade,
  },
  text: { color: liveColors.text, ...typography.body },
  head: {
    position: 'absolute',
    left: 16,
    right: 16,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
  },
  close: { minWidth: 64, minHeight: 44, justifyContent: 'center' },
  title: { color: liveColors.text, ...typography.title, fontWeight: '600' },
});
