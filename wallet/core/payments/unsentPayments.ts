import { queryOptions } from '@tanstack/react-query';
import { amountsOf, findPayments } from './payments';
import { walletKey } from '@/foundation/api/wallet/walletCalls';

/** The amounts of the user's payments that are signed but not accepted yet; empty where there are none. */
export const unsentPaymentsQuery = queryOptions({
  queryKey: [...walletKey, 'unsent'],
  queryFn: async () => amountsOf(await findPayments(({ standing }) => standing.step === 'signed')),
  staleTime: 0,
});
