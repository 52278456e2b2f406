import { StyleSheet, Text } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { typography } from '@/foundation/theme/tokens';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { liveColors } from '@/live/liveColors';

/** Tells that a connection to a live is being restored: the user's own, or the one that `text` names. */
export function ReconnectingNotice({ text }: { text?: string }) {
  const t = useTexts();
  return (
    <Text {...SNUG_TEXT} role="status" style={styles.sign}>
      {text ?? t('call.returning')}
    </Text>
  );
}

const styles = StyleSheet.create({
  sign: {
    alignSelf: 'center',
    paddingHorizontal: 12,
    paddingVertical: 6,
    borderRadius: 16,
    overflow: 'hidden',
    backgroundColor: liveColors.deepShade,
    color: liveColors.text,
    ...typography.small,
  },
});
