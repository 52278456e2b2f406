import { queryOptions } from '@tanstack/react-query';
import { getAuthMe } from './authMe';

/** Where reward tokens are paid to; null for nowhere yet. */
export const payoutAddressQuery = () =>
  queryOptions({
    queryKey: ['payout wallet'],
    queryFn: async (): Promise<string | null> => {
      const { wallets = [] } = await getAuthMe();
      const onSolana = wallets.filter(({ chainType }) => chainType === 'solana');
      const chosen = onSolana.find(({ isPrimary }) => isPrimary) ?? onSolana[0];
      return chosen?.walletAddress.trim() || null;
    },
  });
