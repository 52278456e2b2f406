import { isMuted, type Account } from '@/local/accounts/accounts';
import { Refusal } from '@/local/api/answers';
import { ABSENCE_MS, type Rights } from '@/local/rooms/rooms';
import type { LocalContext } from '@/local/service';
import type { Guest, Live } from './records';

export const LIVE_IS_OVER = ['The live has already ended', '直播已结束'] as const;
/** The refusal for people whom the host has blocked. */
export const BLOCKED_BY_HOST = ['This host takes nothing from you', '主播不接受你的互动'] as const;
const NOT_FOUND = ['The live was not found', '直播不存在'] as const;
const HOST_ONLY = ['Only the host can do this', '仅主播可操作'] as const;

interface Standing {
  isRemoved: number;
  mutedUntil: number;
}

export type LiveRooms = ReturnType<typeof createLiveRooms>;

/** Finds lives, and knows who is in their rooms and what each of them may do there. */
export function createLiveRooms({ store, accounts, rooms }: LocalContext) {
  /** The people in each live, with the time when they came. */
  const present = new Map<string, Map<string, number>>();
  const came = (live: string, person: string) => {
    const here = present.get(live) ?? new Map<string, number>();
    if (!here.has(person)) here.set(person, Date.now());
    present.set(live, here);
  };

  const get = (id: string) => store.get<Live>('SELECT * FROM lives WHERE id = ?', id);
  const find = (id: string): Live => {
    const live = get(id);
    if (!live) throw new Refusal(404, NOT_FOUND);
    return live;
  };
  const running = (id: string): Live => {
    const live = find(id);
    if (live.status !== 'live') throw new Refusal(410, LIVE_IS_OVER);
    return live;
  };
  const requireHost = (live: Live, account: Account): Live => {
    if (live.host !== account.id) throw new Refusal(403, HOST_ONLY);
    return live;
  };
  const imIdOf = (account: number) => accounts.byId(account)?.imUserId ?? '';
  const standingOf = (live: string, account: number): Standing =>
    store.get<Standing>(
      'SELECT isRemoved, mutedUntil FROM live_viewers WHERE live = ? AND account = ?',
      live,
      account,
    ) ?? { isRemoved: 0, mutedUntil: 0 };
  const guests = (live: string, statuses: readonly Guest['status'][]) =>
    store
      .all<Guest>('SELECT * FROM live_guests WHERE live = ? ORDER BY askedAt', live)
      .filter(({ status }) => statuses.includes(status));
  const onStage = (live: string) => guests(live, ['approved', 'connected']);
  /** Takes a viewer off the stage. They have to ask again, so that nobody is on air without knowing it. */
  const leaveStage = (live: string, account: number) =>
    store.run(
      `UPDATE live_guests SET status = 'left'
       WHERE live = ? AND account = ? AND status IN ('waiting', 'approved', 'connected')`,
      ...[live, account],
    ).changes > 0;

  /** Whether somebody is muted, by the host in this live or by moderation everywhere. */
  const isSilenced = (live: string, account: number): boolean => {
    const known = accounts.byId(account);
    return standingOf(live, account).mutedUntil > Date.now() || (!!known && isMuted(known));
  };
  const rightsIn = (live: Live, account: number): Rights => ({
    canPublish: live.host === account || onStage(live.id).some((one) => one.account === account),
    canSubscribe: true,
    canSendData: isSilenced(live.id, account) ? 'likes' : true,
  });
  /** Viewers who are muted and may only send likes, by live and account. */
  const quiet = new Map<string, readonly [live: string, account: number]>();
  /** Gives somebody the rights in the room that they have now, whatever their token says. */
  const updateRights = async (id: string, account: number): Promise<void> => {
    const live = get(id);
    if (!live) return;
    const rights = rightsIn(live, account);
    const place = `${id} ${account}`;
    if (rights.canSendData === true) quiet.delete(place);
    else quiet.set(place, [id, account]);
    await rooms.allow(id, { id: imIdOf(account), name: accounts.byId(account)?.name }, rights);
  };

  /** Updates a person's rights, which may have changed since their token was issued, or sends them away. */
  async function receive(live: string, account: Account): Promise<void> {
    const { id, imUserId, status } = account;
    // A newcomer's connection is ready a moment later; only then can they be sent away.
    await Promise.resolve();
    const isUnwanted = status !== 'active' || standingOf(live, id).isRemoved === 1;
    if (isMuted(account)) leaveStage(live, id);
    await (isUnwanted ? rooms.remove(live, imUserId) : updateRights(live, id));
  }
  const logError = (error: unknown) => console.error('[live] rights', error);

  const stopHearing = accounts.onChanged((account) => {
    for (const [live, here] of present) {
      if (here.has(account.imUserId)) receive(live, account).catch(logError);
    }
  });
  const stopWatching = rooms.watch(({ kind, room, person }) => {
    const live = get(room);
    const account = live && accounts.byAnyId(person);
    if (!account) return;
    if (kind === 'left') {
      present.get(room)?.delete(person);
      leaveStage(room, account.id);
      return;
    }
    // A separate LiveKit server opens an ended room again for people with a valid token.
    if (live.status === 'ended') {
      rooms.end(room).catch(logError);
      return;
    }
    came(room, person);
    receive(room, account).catch(logError);
  });

  const runningLives = () => store.all<Live>(`SELECT * FROM lives WHERE status = 'live'`);
  let returning: NodeJS.Timeout | undefined;
  /** Takes guests off the stage who have not come back after a restart, since nobody has seen them leave. */
  function clearStages() {
    for (const { id } of runningLives()) {
      for (const { account } of onStage(id)) {
        if (!present.get(id)?.has(imIdOf(account))) leaveStage(id, account);
      }
    }
  }

  return {
    find,
    running,
    requireHost,
    imIdOf,
    standingOf,
    isSilenced,
    guests,
    onStage,
    leaveStage,
    updateRights,
    /** Gives viewers whose mute has ended their rights back. */
    async endSilences(): Promise<void> {
      for (const [place, [live, account]] of quiet) {
        if (get(live)?.status !== 'live') quiet.delete(place);
        else if (!isSilenced(live, account)) await updateRights(live, account);
      }
    },
    isHere: (live: string, person: string) => present.get(live)?.has(person) ?? false,
    peopleIn: (live: string) => [...(present.get(live) ?? [])],
    watching(live: Live): number {
      const here = present.get(live.id);
      return (here?.size ?? 0) - (here?.has(imIdOf(live.host)) ? 1 : 0);
    },
    all: (status: Live['status'], most = -1) =>
      store.all<Live>(
        'SELECT * FROM lives WHERE status = ? ORDER BY startedAt DESC LIMIT ?',
        status,
        most,
      ),
    /** The address and token with which somebody enters a live. */
    admit: (live: Live, { id, imUserId, name }: Account) =>
      rooms.admit(live.id, { id: imUserId, name }, rightsIn(live, id)),
    remove: (live: string, person: string) => rooms.remove(live, person),
    async end(live: string): Promise<void> {
      present.delete(live);
      await rooms.end(live);
    },
    /** After a restart: reads who is in the lives, which have gone on if their rooms are on another machine. */
    async resume(): Promise<void> {
      returning = setTimeout(clearStages, ABSENCE_MS);
      for (const { id } of runningLives()) {
        for (const person of await rooms.people(id)) {
          came(id, person);
          const account = accounts.byAnyId(person);
          if (account) await receive(id, account);
        }
      }
    },
    close() {
      clearTimeout(returning);
      stopHearing();
      stopWatching();
    },
  };
}
