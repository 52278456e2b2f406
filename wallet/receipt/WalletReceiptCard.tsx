/*
 * Draws a received payment as a chat card and describes that card to the chat. `walletReceipt`
 * joins the two halves: its reader yields a `WalletReceipt`, and the component draws the same
 * type. Pressing the foot opens the payment's explorer page, or shows a toast when there is none
 * or it can't be opened.
 */
import { StyleSheet, Text, View } from 'react-native';
import type { CardKind, CardProps } from '@/chat/kinds/cards/cardKind';
import { getWebLoginBaseUrl } from '@/foundation/config/appConfig';
import { useTexts } from '@/foundation/i18n/texts';
import { safeOpenUrl } from '@/foundation/links/externalLinks';
import { v9LightColors } from '@/foundation/theme/tokens';
import { Icon } from '@/foundation/ui/Icon';
import { Tappable } from '@/foundation/ui/Tappable';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { formatWalletAddress, groupDigits } from '@/wallet/core/assets/format';
import { formatWalletReceiveTime, readWalletReceipt, type WalletReceipt } from './walletReceipt';

/** Encrypted, or a page of the host that this build trusts anyway. */
const isSafeLink = (url: string) =>
  /^https:\/\//i.test(url) || url.startsWith(`${getWebLoginBaseUrl().replace(/\/+$/, '')}/`);

/** Looks like a receipt in both themes: light, with a blue head. */
function WalletReceiptCard({ card }: CardProps<WalletReceipt>) {
  const t = useTexts();
  // Ends in one of three ways: no link gives a neutral notice, a link that is refused or fails to
  // open gives an error, and an opened page gives no toast.
  const open = async () => {
    if (!card.explorerUrl) {
      return showToast({ type: 'info', text1: t('assets.walletReceiveCardNoDetail') });
    }
    // The check comes first, so a refused link never gets to `safeOpenUrl`. A link without https
    // passes only if it begins with the configured base and a slash. Slashes at the end of the
    // base are cut beforehand so that exactly one is compared, and that slash keeps out a longer
    // host name that merely begins alike.
    const isOpen =
      isSafeLink(card.explorerUrl) && (await safeOpenUrl(card.explorerUrl, { webPagesOnly: true }));
    if (!isOpen) showToast({ type: 'error', text1: t('assets.linkOpenFailed') });
  };
  return (
    <View style={styles.card}>
      <View style={styles.head}>
        <View style={styles.dot} />
        <Text style={styles.title}>{t('assets.walletReceiveCardTitle')}</Text>
      </View>
      <View style={styles.body}>
        <Text style={styles.amount}>
          +{groupDigits(card.amount)} <Text style={styles.symbol}>{card.symbol}</Text>
        </Text>
        <Fact name={t('assets.walletReceiveCardNetwork')} value={card.chainName} />
        <Fact
          name={t('assets.walletReceiveCardFrom')}
          value={formatWalletAddress(card.fromAddress)}
        />
        <Fact
          name={t('assets.walletReceiveCardTime')}
          value={formatWalletReceiveTime(card.txTime)}
        />
      </View>
      <Tappable onPress={() => void open()} style={styles.foot}>
        <Text style={styles.footText}>{t('assets.walletReceiveCardFooter')}</Text>
        <Icon name="chevron-forward" size={16} color={v9LightColors.textSub} />
      </Tappable>
    </View>
  );
}

/**
 * The value may shrink and is cut to one line, so a long network name can't push its label out of
 * the card. As a constant, `Fact` is not yet set when the component above is defined; that works
 * because it is read only when drawing.
 */
const Fact = ({ name, value }: { name: string; value: string }) => (
  <View style={styles.fact}>
    <Text style={styles.name}>{name}</Text>
    <Text numberOfLines={1} style={styles.value}>
      {value}
    </Text>
  </View>
);

/**
 * The type parameter ties reader and component together, so a change to the shape of
 * `WalletReceipt` has to suit both.
 */
export const walletReceipt: CardKind<WalletReceipt> = {
  read: readWalletReceipt,
  isFromVornaOnly: true,
  placement: 'bare',
  Element: WalletReceiptCard,
  // Ignores the card, so neither amount nor sender appears in the preview.
  preview: (_card, t) => t('preview.receiveNotice'),
};

/**
 * Built once when the module loads, which suits colours that don't depend on the theme. `overflow:
 * 'hidden'` cuts the square corners of the coloured head to the card's rounding.
 */
const styles = StyleSheet.create({
  card: {
    width: 260,
    borderRadius: 16,
    overflow: 'hidden',
    backgroundColor: v9LightColors.bgCard,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: v9LightColors.divider,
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
  title: { color: v9LightColors.bgCard, fontSize: 14, lineHeight: 19, fontWeight: '600' },
  body: { paddingHorizontal: 14, paddingTop: 12, paddingBottom: 10, gap: 6 },
  amount: {
    marginBottom: 4,
    color: v9LightColors.textTitle,
    fontSize: 24,
    lineHeight: 30,
    fontWeight: '700',
  },
  symbol: { fontSize: 15, fontWeight: '600' },
  fact: { flexDirection: 'row', justifyContent: 'space-between', gap: 12 },
  name: { color: v9LightColors.textSub, fontSize: 13, lineHeight: 18 },
  value: { flexShrink: 1, color: v9LightColors.textTitle, fontSize: 13, lineHeight: 18 },
  foot: {
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: 14,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: v9LightColors.divider,
  },
  footText: { color: v9LightColors.textTitle, fontSize: 13, lineHeight: 18 },
});
