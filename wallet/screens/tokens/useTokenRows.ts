import { useFocusEffect } from '@react-navigation/native';
import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useCallback } from 'react';
import { walletTokensKey } from '@/foundation/api/wallet/balances';
import { tokenKeyOf, type TokenBalanceRow, type TokenRef } from '@/foundation/api/wallet/tokens';
import { useSelectedWalletChainId } from '@/wallet/core/assets/selectedWalletChainId';
import { tokenRowsQuery } from '@/wallet/core/assets/tokenRows';

/** The tokens of a wallet. Without a network, of all; undefined while the choice is still being read. */
export function useTokenRows(
  walletAddress: string | undefined,
  chainId: string | null | undefined,
) {
  useFreshTokens();
  return useQuery({
    ...tokenRowsQuery({ walletAddress: walletAddress ?? '', chainId }),
    enabled: walletAddress !== undefined && chainId !== undefined,
  });
}

/** A token as the wallet has it now: a payment changes what a page was opened with. */
export function useCurrentToken(
  opened: TokenRef,
  walletAddress: string,
): TokenBalanceRow | undefined {
  const { data } = useTokenRows(walletAddress || undefined, useSelectedWalletChainId());
  return data?.find((row) => tokenKeyOf(row) === tokenKeyOf(opened));
}

/** Whoever comes back to a page finds what is old read again. */
export function useFreshTokens() {
  const client = useQueryClient();
  useFocusEffect(
    useCallback(() => {
      const old = { queryKey: walletTokensKey, type: 'active', stale: true } as const;
      void client.refetchQueries(old, { cancelRefetch: false });
    }, [client]),
  );
}
