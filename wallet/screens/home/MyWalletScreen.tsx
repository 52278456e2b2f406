import { useFocusEffect, useNavigation } from '@react-navigation/native';
import { useCallback, useState } from 'react';
import { StyleSheet } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { Icon } from '@/foundation/ui/Icon';
import { Tappable } from '@/foundation/ui/Tappable';
import { refreshAuthWalletAddress } from '@/wallet/core/binding/bindWalletFromProof';
import { AddWalletSheet } from '@/wallet/screens/adding/AddWalletSheet';
import { NoWalletState } from '@/wallet/screens/adding/NoWalletState';
import { ListPage } from '@/foundation/ui/lists/ListPage';
import { useActiveWallet } from '@/wallet/screens/useActiveWallet';
import { WalletFungiblePanel } from './WalletFungiblePanel';

/** The user's wallet with the ways to pay and be paid; without one, the way to add it. */
export function MyWalletScreen() {
  const t = useTexts();
  const navigation = useNavigation();
  const wallet = useActiveWallet();
  const [isAdding, setAdding] = useState(false);

  // Wallets may have been added on another phone.
  useFocusEffect(
    useCallback(() => {
      refreshAuthWalletAddress().catch((error: unknown) =>
        console.warn('[wallet] not refreshed', error),
      );
    }, []),
  );
  return (
    <ListPage
      title={t('profile.menu.myWallet')}
      right={
        wallet && (
          <Tappable
            aria-label={t('wallet.networkPickerTitle')}
            onPress={() => navigation.navigate('WalletNetworkPicker')}
            style={styles.tool}
          >
            <Icon name="settings-outline" />
          </Tappable>
        )
      }
    >
      {wallet ? (
        <WalletFungiblePanel
          boundAddress={wallet.walletAddress}
          onAddWallet={() => setAdding(true)}
        />
      ) : (
        <NoWalletState />
      )}
      <AddWalletSheet visible={isAdding} onClose={() => setAdding(false)} />
    </ListPage>
  );
}

const styles = StyleSheet.create({
  tool: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
});
