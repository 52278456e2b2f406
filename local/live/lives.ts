import { randomBytes } from 'node:crypto';
import type { Account } from '@/local/accounts/accounts';
import { Refusal } from '@/local/api/answers';
import type { LocalContext } from '@/local/service';
import type { LiveStats } from './liveStats';
import { LIVE_IS_OVER, type LiveRooms } from './liveRooms';
import type { Live } from './records';
import type { Replays } from './replays';

/** The host's app says every 15 seconds that it is on air. */
const SILENT_MS = 45_000;
/** Lives that were prepared but never began are deleted after this. */
const FORGOTTEN_MS = 3_600_000;

const REMOVED = ['You have been removed from this live room', '你已被移出直播间'] as const;

interface Plan {
  title: string;
  coverUrl: string | null;
  isRecorded: boolean;
}

/** How lives begin and end. */
export function createLives(
  context: LocalContext,
  rooms: LiveRooms,
  replays: Replays,
  figures: LiveStats,
) {
  const { store, accounts } = context;
  const { find, running, requireHost, imIdOf, watching } = rooms;

  const record = (live: Live) => {
    if (live.isRecorded) replays.record(live);
  };
  async function end(live: Live): Promise<void> {
    // In one transaction: a live that ended without `finish` would never get its replay.
    const isEnding = store.transaction(() => {
      const { changes } = store.run(
        `UPDATE lives SET status = 'ended' WHERE id = ? AND status <> 'ended'`,
        live.id,
      );
      if (changes > 0) replays.finish(live.id);
      return changes > 0;
    });
    if (!isEnding) return;
    await rooms.end(live.id);
  }
  const endAll = async (lives: readonly Live[]): Promise<void> => {
    for (const live of lives) await end(live);
  };
  const runningOf = (host: Account) =>
    store.all<Live>(`SELECT * FROM lives WHERE host = ? AND status = 'live'`, host.id);

  const session = async (live: Live, account: Account) => ({
    ...(await rooms.admit(live, account)),
    sessionId: live.id,
    roomName: live.id,
    title: live.title,
    role: live.host === account.id ? 'host' : 'viewer',
    imGroupId: '',
    anchorImUserId: imIdOf(live.host),
    viewerCountApprox: watching(live),
    linkmicEnabled: true,
    recordEnabled: live.isRecorded === 1,
    ...(live.host === account.id && { soFar: figures.soFar(live.id) }),
  });

  return {
    prepare(host: Account, { title, coverUrl, isRecorded }: Plan) {
      const sessionId = randomBytes(12).toString('hex');
      const now = Date.now();
      store.run(
        `INSERT INTO lives (id, host, title, coverUrl, isRecorded, status, startedAt, beatAt)
         VALUES (?, ?, ?, ?, ?, 'prepared', ?, ?)`,
        ...[sessionId, host.id, title, coverUrl, isRecorded ? 1 : 0, now, now],
      );
      return { sessionId };
    },
    async begin(host: Account, id: string) {
      const live = requireHost(find(id), host);
      if (live.status === 'ended') throw new Refusal(410, LIVE_IS_OVER);
      if (live.status === 'prepared') {
        const earlier = runningOf(host);
        const now = Date.now();
        store.run(
          `UPDATE lives SET status = 'live', startedAt = ?, beatAt = ? WHERE id = ?`,
          ...[now, now, id],
        );
        record(live);
        // Earlier lives of this host, left running by a phone. Ended last, because it takes a while on another server.
        await endAll(earlier);
      }
      return session(live, host);
    },
    async join(account: Account, id: string) {
      const live = running(id);
      if (rooms.standingOf(id, account.id).isRemoved) throw new Refusal(403, REMOVED);
      // The viewer may still be on stage with another phone, or with a lost connection.
      if (rooms.leaveStage(id, account.id)) await rooms.updateRights(id, account.id);
      return session(live, account);
    },
    beat(host: Account, id: string) {
      requireHost(running(id), host);
      store.run('UPDATE lives SET beatAt = ? WHERE id = ?', Date.now(), id);
    },
    async end(host: Account, id: string) {
      await end(requireHost(find(id), host));
      return { sessionId: id, status: 'ended' };
    },
    feed: (most: number) =>
      rooms.all('live', most).map((live) => ({
        sessionId: live.id,
        title: live.title,
        coverUrl: live.coverUrl ?? accounts.byId(live.host)?.profileImage,
        anchorImUserId: imIdOf(live.host),
        hostName: accounts.byId(live.host)?.name,
        startedAt: new Date(live.startedAt).toISOString(),
        viewerCountApprox: watching(live),
      })),

    /** After a restart: waits for the hosts' apps, which reconnect by themselves, and goes on recording. */
    resume() {
      store.run(`UPDATE lives SET beatAt = ? WHERE status = 'live'`, Date.now());
      rooms.all('live').forEach(record);
    },
    async advance(): Promise<void> {
      const now = Date.now();
      await endAll(rooms.all('live').filter(({ beatAt }) => beatAt < now - SILENT_MS));
      store.run(
        `DELETE FROM lives WHERE status = 'prepared' AND startedAt < ?`,
        now - FORGOTTEN_MS,
      );
    },
    endAllOf: (host: Account) => endAll(runningOf(host)),
  };
}
