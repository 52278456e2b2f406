import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { useAuth } from '@/foundation/session/AuthProvider';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { copyText } from '@/foundation/ui/toasts/copyText';
import { Icon } from '@/foundation/ui/Icon';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import { RowWait } from '@/foundation/ui/RowWait';
import { Sheet } from '@/foundation/ui/layers/Sheet';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { Tappable } from '@/foundation/ui/Tappable';
import { useAction } from '@/foundation/ui/useAction';
import { isSameAddress } from '@/wallet/core/activeWallet';
import { formatWalletAddress } from '@/wallet/core/assets/format';
import { chooseWallet } from '@/wallet/core/chooseWallet';
import { WALLET_BRANDS, WalletBrandIcon } from '@/wallet/screens/adding/WalletBrandIcon';

interface AccountPillProps {
  /** The chosen network, or the wallet's own name. */
  title: string;
  address: string;
  onAddWallet: () => void;
}

/** Wallets are shown by the logo of their app. */
function lookOf(bindSource: string | undefined) {
  const brand = WALLET_BRANDS.find((one) => one === bindSource);
  return brand
    ? { left: <WalletBrandIcon brand={brand} size={32} /> }
    : { icon: 'wallet-outline' as const };
}

/** The active wallet; a tap offers the others, and a new one. */
export function AccountPill({ title, address, onAddWallet }: AccountPillProps) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const { auth } = useAuth();
  const [isOpen, setOpen] = useState(false);
  const wallets = auth?.user.wallets.filter(({ chainType }) => chainType === 'evm') ?? [];
  const choosing = useAction(chooseWallet, 'failure.primaryWallet');
  const choose = (chosen: string) => {
    setOpen(false);
    void choosing.run(chosen);
  };
  const arrow = <Icon name="chevron-down" size={16} color={theme.v9.textSub} />;
  return (
    <View style={[styles.pill, { backgroundColor: theme.v9.bgCard }]}>
      <Tappable disabled={choosing.isRunning} onPress={() => setOpen(true)} style={styles.account}>
        <Text {...SNUG_TEXT} style={[common.bodyText, styles.text]}>
          {title} · {formatWalletAddress(address)}
        </Text>
        <View style={styles.arrow}>{choosing.isRunning ? <RowWait>{arrow}</RowWait> : arrow}</View>
      </Tappable>
      <Tappable
        aria-label={t('wallet.copyAddress')}
        onPress={() => copyText(address, t('wallet.addressCopied'))}
        style={styles.copy}
      >
        <Icon name="copy-outline" size={18} color={theme.v9.brandDeep} />
      </Tappable>
      <Sheet visible={isOpen} onClose={() => setOpen(false)} title={t('wallet.yourWallets')}>
        <ListGroup role="radiogroup">
          {wallets.map(({ walletAddress, bindSource }) => (
            <ListRow
              key={walletAddress}
              {...lookOf(bindSource)}
              title={formatWalletAddress(walletAddress, { head: 10, tail: 8 })}
              isChosen={isSameAddress(walletAddress, address)}
              onPress={() => choose(walletAddress)}
            />
          ))}
        </ListGroup>
        <ListGroup>
          <ListRow
            icon="add-circle-outline"
            title={t('wallet.importWallet')}
            onPress={() => {
              setOpen(false);
              onAddWallet();
            }}
          />
        </ListGroup>
      </Sheet>
    </View>
  );
}

const styles = StyleSheet.create({
  pill: {
    alignSelf: 'center',
    maxWidth: '100%',
    flexDirection: 'row',
    alignItems: 'center',
    borderRadius: 22,
  },
  account: {
    flexShrink: 1,
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingLeft: 16,
  },
  text: { flexShrink: 1 },
  arrow: { width: 16, alignItems: 'center' },
  copy: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
});
