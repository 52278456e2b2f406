import { queryOptions, useQuery } from '@tanstack/react-query';
import { walletKey } from '@/foundation/api/wallet/walletCalls';
import { queryClient } from '@/foundation/query/queryClient';
import { useAuth } from '@/foundation/session/AuthProvider';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import { getOkxConnectedAddress } from '@/wallet/core/signing/okxAddress';
import { collectRedpacketIdentityIds } from './redpacketIdentity';

/** Services may name a claimer by the wallet that OKX uses, though it isn't bound to the account. */
const okxAddressQuery = queryOptions({
  queryKey: [...walletKey, 'okxAddress'],
  queryFn: async () => (await getOkxConnectedAddress()) ?? '',
});

/** Every id that may stand for the user in a red packet. */
export function useRedpacketIdentity(): string[] {
  const { data: okxAddress } = useQuery(okxAddressQuery);
  return collectRedpacketIdentityIds(useAuth().auth, okxAddress);
}

/** The same, outside of pages. */
export const readRedpacketIdentity = async (): Promise<string[]> =>
  collectRedpacketIdentityIds(
    currentAuthRef.current,
    await queryClient.fetchQuery(okxAddressQuery).catch(() => ''),
  );
