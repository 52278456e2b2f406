import { queryOptions } from '@tanstack/react-query';
import { getUserProfileById } from '@/foundation/api/account/people';
import type { RedpacketDetailRecord } from '@/foundation/api/redpackets';
import type { Translate } from '@/foundation/i18n/texts';
import { shownNick } from '@/foundation/people/shownNick';
import { queryClient } from '@/foundation/query/queryClient';
import { userProfilesQuery } from '@/social/profile/userProfilesQuery';

interface Claimer {
  name: string;
  avatar?: string;
}
export type Claimers = ReadonlyMap<string, Claimer>;

async function findInCoreApi(id: string): Promise<[string, Claimer][]> {
  try {
    const { name, vornaId, profileImage } = await getUserProfileById(id);
    return [[id, { name: name || vornaId || '', avatar: profileImage ?? undefined }]];
  } catch {
    return [];
  }
}

/** The sender and everybody who has opened the red packet. The core API has names that the chat service lacks. */
export const claimersQuery = (userIDs: readonly string[]) =>
  queryOptions({
    queryKey: ['redpacket', 'claimers', userIDs],
    queryFn: async (): Promise<Claimers> => {
      const ids = [...new Set(userIDs)].filter(Boolean);
      const people: Claimers = await queryClient
        .fetchQuery(userProfilesQuery(ids))
        .catch(() => new Map<string, Claimer>());
      const isNamed = (id: string) => ![undefined, '', id].includes(people.get(id)?.name);
      const unnamed = ids.filter((id) => !isNamed(id));
      const found = await Promise.all(unnamed.map(findInCoreApi));
      return new Map([...people, ...found.flat()]);
    },
    placeholderData: (before) => before,
  });

/** Claims often carry no name. */
export function withNames(
  packet: RedpacketDetailRecord,
  people: Claimers | undefined,
  t: Translate,
): RedpacketDetailRecord {
  const nameOf = (id: string, nickname: string) =>
    shownNick(nickname.trim() || (people?.get(id)?.name ?? ''), t);
  return {
    ...packet,
    creatorNickname: nameOf(packet.creatorId, packet.creatorNickname),
    claims: packet.claims.map((claim) => ({
      ...claim,
      nickname: nameOf(claim.userId, claim.nickname),
    })),
  };
}
