import { useFocusEffect } from '@react-navigation/native';
import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useCallback } from 'react';
import { walletTokensKey } from '@/foundation/api/wallet/balances';
import {
  tokenKeyOf,
  type ChatPaymentToken,
  type TokenBalanceRow,
  type TokenRef,
} from '@/foundation/api/wallet/tokens';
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

/** The present data of a token: payments change the balance with which a page was opened. */
export function useCurrentToken(
  opened: TokenRef,
  walletAddress: string,
): TokenBalanceRow | undefined {
  const { data } = useTokenRows(walletAddress || undefined, useSelectedWalletChainId());
  return data?.find((row) => tokenKeyOf(row) === tokenKeyOf(opened));
}

/** The token of an open payment form, with what is left of it now: an earlier payment may go out meanwhile. */
export function usePaymentToken(opened: ChatPaymentToken | undefined) {
  // As in the lists in which it is chosen.
  const { data } = useTokenRows(opened?.fromAddress, null);
  if (!opened) return undefined;
  const now = data?.find((row) => tokenKeyOf(row) === tokenKeyOf(opened));
  return { ...opened, balance: now?.balance ?? opened.balance };
}

/** Reads outdated tokens again when the user returns to the page. */
export function useFreshTokens() {
  const client = useQueryClient();
  useFocusEffect(
    useCallback(() => {
      const old = { queryKey: walletTokensKey, type: 'active', stale: true } as const;
      void client.refetchQueries(old, { cancelRefetch: false });
    }, [client]),
  );
}
