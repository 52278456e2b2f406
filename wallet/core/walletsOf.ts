import { queryOptions } from '@tanstack/react-query';
import { getUserProfileById } from '@/foundation/api/account/people';
import { isValidEvmAddress } from '@/foundation/api/wallet/tokens';
import { fetchFresh } from '@/foundation/query/queryClient';

/** The addresses of another user's wallets; the first one is where they want to be paid. */
export const walletsOfQuery = (userID: string) =>
  queryOptions({
    queryKey: ['walletsOf', userID],
    async queryFn() {
      const { walletAddress, wallets } = await getUserProfileById(userID);
      const all = [walletAddress ?? '', ...wallets.map((wallet) => wallet.walletAddress)];
      return [...new Set(all.map((address) => address.trim()))].filter(isValidEvmAddress);
    },
  });

/** The same for a payment. An address that was known before doesn't count: they may have chosen another wallet since. */
export const payeeWalletsQuery = (userID: string) =>
  queryOptions({
    queryKey: ['payee wallets', userID],
    queryFn: () => fetchFresh(walletsOfQuery(userID)),
    staleTime: 0,
    gcTime: 0,
  });
