import { StyleSheet, Text, View } from 'react-native';
import { fixedColors, typography } from '@/foundation/theme/tokens';
import type { IMMessage } from '@/platform/im/models/messages';

/** The progress of an upload, over its picture or video. */
export function UploadVeil({ message }: { message: IMMessage }) {
  const { progress, status } = message;
  if (progress === undefined || progress >= 1 || status !== 'unSend') return null;
  return (
    <View style={styles.veil}>
      <Text style={styles.percent}>{Math.round(progress * 100)}%</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  veil: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: fixedColors.veil,
  },
  percent: { color: fixedColors.white, ...typography.base, fontWeight: '600' },
});
