/*
 * Draws one payment as a list row: an arrow tile, then a line with title and amount, then a line
 * with details and status. It holds no state, and the texts arrive ready to show. The direction
 * decides the arrow and the colours, and the length of the amount decides its type size.
 */
import { StyleSheet, Text, View } from 'react-native';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { Icon } from '@/foundation/ui/Icon';
import { Tappable } from '@/foundation/ui/Tappable';

interface PaymentRowProps {
  /**
   * Sets only the arrow and the colours; the sign in front of the amount has to come with the
   * amount's own text.
   */
  isIn: boolean;
  title: string;
  /** With its sign and symbol. */
  amount: string;
  /**
   * Cut to one line when space is short. If it is present, the time follows it after a " · "; a
   * time on its own has no separator.
   */
  about?: string;
  /** Stays whole where `about` is cut. */
  time?: string;
  /**
   * The failure flag only turns the text to the danger colour; the wording is up to the caller.
   */
  status?: { text: string; isFailure: boolean };
  /**
   * Without it the row is disabled and just shows the payment.
   */
  onPress?(): void;
}

/** Longer amounts leave the title no room. */
const LONG = 18;

/** A received or sent payment in a list. */
export function PaymentRow(props: PaymentRowProps) {
  const { isIn, title, amount, about, time, status, onPress } = props;
  const { theme } = useAppTheme();
  const { v9 } = theme;
  const common = commonStylesFor(theme);
  // An amount of 18 characters keeps the normal size and one of 19 gets the small one: "+0.50
  // USDT" has 10, while "+0.123456789012345678 USDT" has 26 and shrinks. Only incoming amounts are
  // coloured.
  return (
    <Tappable feedback="highlight" disabled={!onPress} onPress={onPress} style={common.pictureRow}>
      <View style={[common.iconTile, { backgroundColor: isIn ? v9.incomeSoft : v9.outgoSoft }]}>
        <Icon
          name={isIn ? 'arrow-down' : 'arrow-up'}
          size={20}
          color={isIn ? v9.income : v9.outgo}
        />
      </View>
      <View style={common.pictureRowTexts}>
        <View style={styles.line}>
          <Text numberOfLines={2} style={[common.rowTitleMedium, styles.title]}>
            {title}
          </Text>
          <Text
            numberOfLines={2}
            style={[
              common.rowTitleMedium,
              styles.amount,
              amount.length > LONG && styles.small,
              isIn && { color: v9.income },
            ]}
          >
            {amount}
          </Text>
        </View>
        <View style={styles.line}>
          <View style={styles.facts}>
            {about && (
              <Text numberOfLines={1} style={[common.subText, styles.about]}>
                {about}
              </Text>
            )}
            {time && (
              <Text style={[common.subText, styles.whole]}>{about ? ` · ${time}` : time}</Text>
            )}
          </View>
          {status && (
            <Text style={[common.subText, status.isFailure && { color: v9.dangerText }]}>
              {status.text}
            </Text>
          )}
        </View>
      </View>
    </Tappable>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  title: { flex: 1, minWidth: 76 },
  // An amount with 18 decimals is one long word; long symbols are cut.
  amount: { flexShrink: 1, minWidth: 0, maxWidth: '75%', textAlign: 'right' },
  small: { ...typography.small },
  facts: { flex: 1, minWidth: 0, flexDirection: 'row' },
  about: { flexShrink: 1 },
  whole: { flexShrink: 0 },
});
