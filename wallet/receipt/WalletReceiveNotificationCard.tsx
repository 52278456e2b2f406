/*
 * Draws a received payment as a chat card in the colours of the current theme, and describes that
 * card to the chat. The parsed payload goes to the component, which adds what can change while the
 * card is shown: texts, time zone, theme and the user's own name for the sender. Pressing the foot
 * hands the explorer link to the app's link opener, or shows a notice when the payment has none.
 */
import { StyleSheet, Text, View } from 'react-native';
import type { CardKind, CardProps } from '@/chat/kinds/cards/cardKind';
import { useStore } from '@/foundation/flow/store';
import { useTexts } from '@/foundation/i18n/texts';
import { isOwnPage } from '@/foundation/links/externalLinks';
import { openWebLink } from '@/foundation/links/openWebLink';
import { useAppTheme } from '@/foundation/theme/theme';
import { v9LightColors, typography } from '@/foundation/theme/tokens';
import { timeZone } from '@/foundation/time/present';
import { Icon } from '@/foundation/ui/Icon';
import { Tappable } from '@/foundation/ui/Tappable';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { amountSize } from '@/wallet/core/assets/amountSize';
import { groupDigits } from '@/wallet/core/assets/format';
import { useSenderName } from '@/wallet/core/useFriendName';
import {
  formatWalletReceiveTime,
  parseWalletReceiveMessagePayload,
  type WalletReceivePayload,
} from './walletReceipt';

/** An https address, or a page of the app's own host. */
const isSafeLink = (url: string) => /^https:\/\//i.test(url) || isOwnPage(url);

function WalletReceiveNotificationCard({ card }: CardProps<WalletReceivePayload>) {
  const t = useTexts();
  // Subscribes to the zone, so a card on screen shows its time anew when the zone changes.
  const zone = useStore(timeZone);
  const { v9 } = useAppTheme().theme;
  // Called even when a purpose is shown in its place, because hooks must run in the same order at
  // every drawing. It gives a friend's name, the issuer text for the zero address, or else the
  // formatted address.
  const sender = useSenderName(card.otherUserId, card.fromAddress);
  const openExplorer = () => {
    if (!card.explorerUrl) {
      return showToast({ type: 'info', text1: t('assets.walletReceiveCardNoDetail') });
    }
    // A link that fails the check is not passed on; the opener gets an empty text instead, and
    // what the user then sees is decided there. A link without https passes only when `isOwnPage`
    // accepts it.
    return void openWebLink(isSafeLink(card.explorerUrl) ? card.explorerUrl : '');
  };
  // Kept in a variable because the size is worked out from the very text that is drawn, plus sign
  // included. The symbol is not part of that text.
  const amount = `+${groupDigits(card.amount)}`;
  // In each style array the later entry wins, so theme colours come after the fixed styles. The
  // head takes none of them and looks the same in both themes.
  return (
    <View style={[styles.card, { backgroundColor: v9.bgCard, borderColor: v9.divider }]}>
      <View style={styles.head}>
        <View style={styles.dot} />
        <Text style={styles.title}>{t('assets.walletReceiveCardTitle')}</Text>
      </View>
      <View style={styles.body}>
        <Text style={[styles.amount, amountSize(amount, 24, 'card'), { color: v9.textTitle }]}>
          {amount} <Text style={styles.symbol}>{card.symbol}</Text>
        </Text>
        <Fact name={t('assets.walletReceiveCardNetwork')} value={card.chainName} />
        <Fact
          name={t('assets.walletReceiveCardFrom')}
          value={card.purpose ? t(`wallet.purpose.${card.purpose}`) : sender}
        />
        <Fact
          name={t('assets.walletReceiveCardTime')}
          value={formatWalletReceiveTime(card.txTime, zone)}
        />
      </View>
      <Tappable onPress={openExplorer} style={[styles.foot, { borderTopColor: v9.divider }]}>
        <Text style={[styles.footText, { color: v9.textTitle }]}>
          {t('assets.walletReceiveCardFooter')}
        </Text>
        <Icon name="chevron-forward" size={16} color={v9.textSub} />
      </Tappable>
    </View>
  );
}

/**
 * A component of its own that reads the theme itself, so callers pass only texts. The value
 * shrinks and is cut to one line, which leaves the label whole.
 */
function Fact({ name, value }: { name: string; value: string }) {
  const { v9 } = useAppTheme().theme;
  return (
    <View style={styles.fact}>
      <Text style={[styles.name, { color: v9.textSub }]}>{name}</Text>
      <Text numberOfLines={1} style={[styles.value, { color: v9.textTitle }]}>
        {value}
      </Text>
    </View>
  );
}

/**
 * WalletReceiptCard.tsx exports the same name for another payload type, so the import path decides
 * which card is used.
 */
export const walletReceipt: CardKind<WalletReceivePayload> = {
  read: parseWalletReceiveMessagePayload,
  isFromVornaOnly: true,
  placement: 'bare',
  Element: WalletReceiveNotificationCard,
  // The same text for every payment: amount and sender stay out of the preview.
  preview: (_card, t) => t('preview.receiveNotice'),
};

/**
 * Holds what the theme doesn't change. The card is 260 wide but gives way in a narrower parent.
 * `amount` has no size here, as `amountSize` is applied when drawing, while `symbol` sets its own
 * so that it doesn't inherit the amount's.
 */
const styles = StyleSheet.create({
  card: {
    width: 260,
    maxWidth: '100%',
    borderRadius: 16,
    overflow: 'hidden',
    borderWidth: StyleSheet.hairlineWidth,
  },
  head: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 14,
    paddingVertical: 10,
    backgroundColor: v9LightColors.brand,
  },
  dot: { width: 6, height: 6, borderRadius: 3, backgroundColor: v9LightColors.bgCard },
  title: { color: v9LightColors.bgCard, ...typography.base, fontWeight: '600' },
  body: { paddingHorizontal: 14, paddingTop: 12, paddingBottom: 10, gap: 6 },
  amount: {
    marginBottom: 4,
    fontWeight: '700',
  },
  symbol: { fontSize: typography.body.fontSize, fontWeight: '600' },
  fact: { flexDirection: 'row', justifyContent: 'space-between', gap: 12 },
  name: { ...typography.small },
  value: { flexShrink: 1, ...typography.small },
  foot: {
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: 14,
    borderTopWidth: StyleSheet.hairlineWidth,
  },
  footText: { ...typography.small },
});
