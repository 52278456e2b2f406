/*
 * A round icon button that leaves what happens on a press to its caller.
 */
import { StyleSheet } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { Icon } from '@/foundation/ui/Icon';
import { Tappable } from '@/foundation/ui/Tappable';
import { liveColors } from '@/live/liveColors';

/** The button that opens the gifts, beside the chat field. */
export function GiftButton({ onPress }: { onPress(): void }) {
  const t = useTexts();
  // The icon carries no text, so the title of the gift sheet serves as the label that screen
  // readers speak.
  return (
    <Tappable aria-label={t('seated.gift.title')} onPress={onPress} style={styles.button}>
      <Icon name="gift" size={22} color={liveColors.text} />
    </Tappable>
  );
}

const styles = StyleSheet.create({
  button: {
    alignSelf: 'flex-end',
    width: 44,
    height: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: liveColors.line,
    backgroundColor: liveColors.shade,
  },
});
