import { queryOptions, useQuery } from '@tanstack/react-query';
import {
  redpacketHistoryQuery,
  type RedpacketDetailRecord,
  type RedpacketHistoryItem,
} from '@/foundation/api/redpackets';
import { walletKey } from '@/foundation/api/wallet/walletCalls';
import { queryClient } from '@/foundation/query/queryClient';
import { useAuth } from '@/foundation/session/AuthProvider';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import { getOkxConnectedAddress } from '@/wallet/core/signing/okxAddress';
import { collectRedpacketIdentityIds, matchesRedpacketIdentity } from './redpacketIdentity';

/** Services may name a claimer by the wallet that OKX uses, though it isn't bound to the account. */
const okxAddressQuery = queryOptions({
  queryKey: [...walletKey, 'okxAddress'],
  queryFn: async () => (await getOkxConnectedAddress()) ?? '',
});

/** Shorter than it takes to give another one. */
const FRESH_MS = 5000;

/**
 * Every id that may stand for the user in a red packet, whose card was sent by `senderId`. Services may name its giver by
 * an id that only they know: on the user's own cards, the list of what they have given tells whether that is them.
 */
export function useRedpacketIdentity(
  packet: Pick<RedpacketDetailRecord, 'redpacketId' | 'creatorId'> | undefined,
  senderId = '',
): string[] {
  const { data: okxAddress } = useQuery(okxAddressQuery);
  const ids = collectRedpacketIdentityIds(useAuth().auth, okxAddress);
  const { redpacketId = '', creatorId = '' } = packet ?? {};
  const isUnclear =
    creatorId !== '' &&
    matchesRedpacketIdentity(ids, senderId) &&
    !matchesRedpacketIdentity(ids, creatorId);
  const isAmong = (given: readonly RedpacketHistoryItem[] = []) =>
    given.some((one) => one.role === 'sent' && one.redpacketId === redpacketId);
  const { data: isMine } = useQuery({
    ...redpacketHistoryQuery('sent'),
    enabled: isUnclear,
    staleTime: ({ state }) => (isAmong(state.data) ? Infinity : FRESH_MS),
    select: isAmong,
  });
  return isUnclear && isMine ? [...ids, creatorId] : ids;
}

/** The user's own ids, outside of pages. */
export const readRedpacketIdentity = async (): Promise<string[]> =>
  collectRedpacketIdentityIds(
    currentAuthRef.current,
    await queryClient.fetchQuery(okxAddressQuery).catch(() => ''),
  );
