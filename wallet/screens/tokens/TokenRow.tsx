import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { TokenBalanceRow } from '@/foundation/api/wallet/tokens';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Tappable } from '@/foundation/ui/Tappable';
import { formatTokenAmount } from '@/wallet/core/assets/format';
import { WalletTokenLogo } from './WalletTokenLogo';

interface TokenRowProps {
  token: TokenBalanceRow;
  /** Under the symbol: how much there is and where; or the network alone. */
  about?: 'balance' | 'network';
  /** The text at the right end, such as the token's value. */
  value?: string;
  /** Beside the row, with a tap of its own, such as a switch. */
  control?: ReactNode;
  isDimmed?: boolean;
  onPress?: () => void;
}

export const symbolOf = ({ symbol, name }: Pick<TokenBalanceRow, 'symbol' | 'name'>) =>
  symbol || name || '—';

/** A token in any list of tokens. */
export function TokenRow(props: TokenRowProps) {
  const { token, about = 'balance', value, control, isDimmed, onPress } = props;
  const common = commonStylesFor(useAppTheme().theme);
  const symbol = symbolOf(token);
  const parts = [about === 'balance' && formatTokenAmount(token.balance), token.chainLabel];
  const facts = (
    <>
      <WalletTokenLogo
        chainId={token.chainId}
        tokenAddress={token.tokenAddress}
        logoUrl={token.logoUrl}
        symbol={symbol}
      />
      <View style={common.pictureRowTexts}>
        <Text numberOfLines={1} style={common.rowTitleMedium}>
          {symbol}
        </Text>
        <Text numberOfLines={1} style={common.subText}>
          {parts.filter(Boolean).join(' · ')}
        </Text>
      </View>
      {value && <Text style={common.bodyText}>{value}</Text>}
    </>
  );
  return (
    <View style={styles.row}>
      {onPress ? (
        <Tappable feedback="highlight" onPress={onPress} style={[common.pictureRow, styles.facts]}>
          {facts}
        </Tappable>
      ) : (
        <View style={[common.pictureRow, styles.facts, isDimmed && styles.dimmed]}>{facts}</View>
      )}
      {control && <View style={styles.control}>{control}</View>}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  facts: { flex: 1 },
  control: { paddingRight: 16 },
  dimmed: { opacity: 0.5 },
});
