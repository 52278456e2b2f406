import { StyleSheet, Text, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import type { ScreenProps } from '@/foundation/navigation/routes';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { fixedColors } from '@/foundation/theme/tokens';
import { Button } from '@/foundation/ui/Button';
import { copyText } from '@/foundation/ui/toasts/copyText';
import { Page } from '@/foundation/ui/page/Page';
import { SvgQrCode } from '@/foundation/ui/SvgQrCode';
import { formatWalletAddress } from '@/wallet/core/assets/format';

/** The wallet's address for others to pay to: as a QR code and as text to copy. */
export function TokenReceiveScreen({ route }: ScreenProps<'TokenReceive'>) {
  const { walletAddress, chainLabel, symbol } = route.params;
  const t = useTexts();
  const common = commonStylesFor(useAppTheme().theme);
  const token = symbol?.trim() || t('assets.tokenGeneric');
  return (
    <Page title={t('assets.tokenReceive')}>
      <View style={[common.cardLg, styles.card]}>
        {chainLabel ? (
          <Text style={[common.bodyText, styles.centred]}>
            {t('assets.tokenReceiveHint', { token, chain: chainLabel })}
          </Text>
        ) : null}
        <View style={styles.code}>
          <SvgQrCode value={walletAddress} size={220} />
        </View>
        <Text style={common.subText}>{t('assets.tokenReceiveAddress')}</Text>
        <Text selectable style={[common.bodyText, styles.centred, styles.address]}>
          {walletAddress}
        </Text>
        <Text style={[common.bodyText, styles.short]}>{formatWalletAddress(walletAddress)}</Text>
        <Button
          block
          icon="copy-outline"
          label={t('assets.tokenCopyAddress')}
          onPress={() => copyText(walletAddress, t('assets.tokenAddressCopied'))}
        />
      </View>
    </Page>
  );
}

const styles = StyleSheet.create({
  card: { alignItems: 'center', gap: 16 },
  centred: { textAlign: 'center' },
  // Light in both themes, so that cameras can read it.
  code: { padding: 12, borderRadius: 16, backgroundColor: fixedColors.white },
  address: { maxWidth: 260 },
  short: { fontWeight: '600' },
});
