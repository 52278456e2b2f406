import { queryOptions } from '@tanstack/react-query';
import { getUserProfileById } from '@/foundation/api/account/people';
import { isValidEvmAddress } from '@/foundation/api/wallet/tokens';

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
