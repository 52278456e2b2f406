import type { Account } from '@/local/accounts/accounts';
import { Refusal } from '@/local/api/answers';
import type { LocalContext } from '@/local/service';
import type { LiveRooms } from './liveRooms';
import type { Live } from './records';

const LONGEST_MUTE_S = 24 * 3600;

/** The viewers of a live, and how its host mutes or removes them. */
export function createAudience({ store, accounts }: LocalContext, rooms: LiveRooms) {
  const { running, requireHost, imIdOf, onStage, standingOf, isSilenced } = rooms;
  const viewerOf = (live: Live, imUserId: string): Account => {
    const account = accounts.byAnyId(imUserId);
    if (!account || account.id === live.host) {
      throw new Refusal(404, ['This viewer is not here', '该观众不在直播间']);
    }
    return account;
  };
  const change = (live: string, account: number, column: 'isRemoved' | 'mutedUntil', to: number) =>
    store.run(
      `INSERT INTO live_viewers (live, account, ${column}) VALUES (?, ?, ?)
       ON CONFLICT DO UPDATE SET ${column} = excluded.${column}`,
      ...[live, account, to],
    );

  return {
    list(host: Account, id: string) {
      const live = requireHost(running(id), host);
      const stage = new Set(onStage(id).map(({ account }) => imIdOf(account)));
      return rooms.peopleIn(id).map(([imUserId, joinedAt]) => {
        const isAnchor = imUserId === imIdOf(live.host);
        const onMic = isAnchor || stage.has(imUserId);
        return {
          imUserId,
          name: accounts.byAnyId(imUserId)?.name,
          joinedAt: new Date(joinedAt).toISOString(),
          onMic,
          isAnchor,
          isPublisher: onMic,
        };
      });
    },
    async mute(host: Account, id: string, imUserId: string, seconds: number) {
      const account = viewerOf(requireHost(running(id), host), imUserId);
      const until = Date.now() + Math.min(seconds, LONGEST_MUTE_S) * 1000;
      change(id, account.id, 'mutedUntil', until);
      await rooms.updateRights(id, account.id);
    },
    async remove(host: Account, id: string, imUserId: string) {
      const account = viewerOf(requireHost(running(id), host), imUserId);
      change(id, account.id, 'isRemoved', 1);
      rooms.leaveStage(id, account.id);
      await rooms.remove(id, account.imUserId);
    },
    standing(account: Account, id: string) {
      const { isRemoved } = standingOf(id, account.id);
      return { muted: isSilenced(id, account.id), kicked: isRemoved === 1 };
    },
  };
}
