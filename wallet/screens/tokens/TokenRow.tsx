import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { TokenBalanceRow } from '@/foundation/api/walletTokens';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Tappable } from '@/foundation/ui/Tappable';
import { formatTokenAmount } from '@/wallet/core/assets/format';
import { WalletTokenLogo } from './WalletTokenLogo';

interface TokenRowProps {
  token: TokenBalanceRow;
  /** Under the symbol: how much there is and where; or the network alone. */
  about?: 'balance' | 'network';
  /** Stands at the right end, such as the token's worth or a switch. */
  right?: ReactNode;
  isDimmed?: boolean;
  onPress?: () => void;
}

export const symbolOf = ({ symbol, name }: Pick<TokenBalanceRow, 'symbol' | 'name'>) =>
  symbol || name || '—';

/** One token, in every list of tokens. */
export function TokenRow({ token, about = 'balance', right, isDimmed, onPress }: TokenRowProps) {
  const common = commonStylesFor(useAppTheme().theme);
  const symbol = symbolOf(token);
  const parts = [about === 'balance' && formatTokenAmount(token.balance), token.chainLabel];
  return (
    <Tappable
      role={onPress ? 'button' : 'none'}
      disabled={!onPress}
      feedback="highlight"
      onPress={onPress}
      style={styles.row}
    >
      <View style={[styles.facts, isDimmed && styles.dimmed]}>
        <WalletTokenLogo
          chainId={token.chainId}
          tokenAddress={token.tokenAddress}
          logoUrl={token.logoUrl}
          symbol={symbol}
        />
        <View style={styles.texts}>
          <Text numberOfLines={1} style={common.rowTitleMedium}>
            {symbol}
          </Text>
          <Text numberOfLines={1} style={common.subText}>
            {parts.filter(Boolean).join(' · ')}
          </Text>
        </View>
      </View>
      {typeof right === 'string' ? <Text style={common.bodyText}>{right}</Text> : right}
    </Tappable>
  );
}

const styles = StyleSheet.create({
  row: {
    minHeight: 64,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 16,
    paddingVertical: 8,
  },
  facts: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 12 },
  texts: { flex: 1, gap: 2 },
  dimmed: { opacity: 0.5 },
});
