import { useNavigation } from '@react-navigation/native';
import { StyleSheet, Text, View } from 'react-native';
import type { TokenBalanceRow } from '@/foundation/api/wallet/tokens';
import { useTexts, type PlainTextKey } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Icon, type IconName } from '@/foundation/ui/Icon';
import { Tappable } from '@/foundation/ui/Tappable';
import { receiveTokenOf } from './walletTotals';

interface WalletActionsProps {
  address: string;
  rows: readonly TokenBalanceRow[];
}

/** The buttons to send, to receive, for the history and for more. */
export function WalletActions({ address, rows }: WalletActionsProps) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const navigation = useNavigation();
  const receive = () => {
    const token = receiveTokenOf(rows);
    const { chainLabel, symbol } = token ?? {};
    navigation.navigate('TokenReceive', { walletAddress: address, chainLabel, symbol });
  };
  const actions: [IconName, PlainTextKey, () => void][] = [
    ['arrow-up-outline', 'wallet.actionSend', () => navigation.navigate('WalletSendTokenPicker')],
    ['arrow-down-outline', 'wallet.actionReceive', receive],
    [
      'document-text-outline',
      'wallet.actionHistory',
      () => navigation.navigate('WalletTransactionHistory'),
    ],
    ['grid-outline', 'wallet.actionMore', () => navigation.navigate('WalletMore')],
  ];
  return (
    <View style={[common.card, styles.card]}>
      {actions.map(([icon, label, onPress]) => (
        <Tappable key={label} onPress={onPress} style={styles.action}>
          <View style={[styles.tile, { backgroundColor: theme.v9.brandSoft }]}>
            <Icon name={icon} size={20} color={theme.v9.brandDeep} />
          </View>
          <Text numberOfLines={1} style={common.subText}>
            {t(label)}
          </Text>
        </Tappable>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  card: { flexDirection: 'row', paddingHorizontal: 4 },
  action: { flex: 1, alignItems: 'center', gap: 8 },
  tile: { width: 44, height: 44, borderRadius: 22, alignItems: 'center', justifyContent: 'center' },
});
