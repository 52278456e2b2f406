/*
 * Shows one gift and, once it is selected, a button to send it in place of its name and price. The
 * cell doesn't know about the others: the caller decides which one is selected and hears of both
 * presses. Sending thus takes two steps, one press to select and another to send, which guards
 * against giving coins away by a slip.
 */
import { StyleSheet, Text, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { fixedColors, typography } from '@/foundation/theme/tokens';
import { Icon } from '@/foundation/ui/Icon';
import { RemoteImage } from '@/foundation/ui/RemoteImage';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { Tappable } from '@/foundation/ui/Tappable';
import type { LiveGift } from '@/platform/liveRooms/records';
import { giftFiles } from './giftFiles';

interface GiftCellProps {
  gift: LiveGift;
  /** A selected gift shows the button that sends it. */
  isSelected: boolean;
  /**
   * Called also when the gift is already selected, so it has to be harmless to repeat.
   */
  onSelect(): void;
  onSend(): void;
}

/** A gift among others; four stand in a row. */
export function GiftCell({ gift, isSelected, onSelect, onSend }: GiftCellProps) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const { v9 } = theme;
  const common = commonStylesFor(theme);
  // A gift may come without an icon. A plain disc of the same size then takes its place, so the
  // texts below stay where they are.
  const { icon } = giftFiles(gift);
  // Laid over the cell's transparent border, which is there all the time, so selecting a gift
  // changes colours but not sizes.
  const frame = { borderColor: v9.brandDeep, backgroundColor: v9.brandSoft };
  // The send button stands beside the pressable gift and not inside it, so that each is a target
  // of its own. The gift's label names the price as well, which keeps it available to screen
  // readers while the visible texts are hidden.
  return (
    <View style={[styles.cell, isSelected && frame]}>
      <Tappable
        aria-label={`${gift.name}, ${gift.coins}`}
        aria-selected={isSelected}
        onPress={onSelect}
        style={styles.gift}
      >
        {icon ? (
          <RemoteImage source={icon} contentFit="contain" style={styles.picture} />
        ) : (
          <View style={[styles.picture, styles.noPicture, { backgroundColor: v9.bgField }]} />
        )}
        {!isSelected && (
          <>
            <Text {...SNUG_TEXT} style={[styles.name, { color: v9.textTitle }]}>
              {gift.name}
            </Text>
            <View style={styles.price}>
              <Icon name="disc" size={12} color={v9.outgo} />
              <Text {...SNUG_TEXT} style={common.subText}>
                {gift.coins}
              </Text>
            </View>
          </>
        )}
      </Tappable>
      {isSelected && (
        <Tappable
          aria-label={`${t('seated.gift.send')}: ${gift.name}`}
          onPress={onSend}
          style={[styles.send, { backgroundColor: v9.brand }]}
        >
          <Text {...SNUG_TEXT} style={styles.sendText}>
            {t('seated.gift.send')}
          </Text>
        </Tappable>
      )}
    </View>
  );
}

/**
 * The cell keeps its height in both states. Of the 115, the border takes 2 and the send button 44
 * with its margins, which leaves 69 for the gift. Its padding and picture need 63, so there is no
 * room for the name and price beside the button.
 */
const styles = StyleSheet.create({
  cell: {
    width: '25%',
    height: 115,
    borderRadius: 12,
    borderWidth: 1,
    borderColor: 'transparent',
  },
  gift: { flex: 1, alignItems: 'center', paddingTop: 8 },
  picture: { width: 55, height: 55 },
  noPicture: { borderRadius: 28 },
  name: { marginTop: 4, maxWidth: '100%', paddingHorizontal: 2, ...typography.small },
  price: { flexDirection: 'row', alignItems: 'center', gap: 3 },
  send: {
    height: 32,
    margin: 6,
    borderRadius: 16,
    alignItems: 'center',
    justifyContent: 'center',
  },
  sendText: { color: fixedColors.white, ...typography.base, fontWeight: '600' },
});
