import { queryOptions } from '@tanstack/react-query';
import { amountsOf, findPayments } from './payments';
import { walletKey } from '@/foundation/api/wallet/walletCalls';

/** What I have signed and nobody has taken yet, for me to read; empty where there is nothing. */
export const unsentPaymentsQuery = queryOptions({
  queryKey: [...walletKey, 'unsent'],
  queryFn: async () => amountsOf(await findPayments(({ standing }) => standing.step === 'signed')),
  staleTime: 0,
});
