import { randomBytes } from 'node:crypto';
import type { Account } from '@/local/accounts/accounts';
import { Refusal } from '@/local/api/answers';
import type { LocalContext } from '@/local/service';
import { createDeclines, DECLINED } from './declines';
import { BLOCKED_BY_HOST, type LiveRooms } from './liveRooms';
import type { Guest } from './records';

/** Guests on stage at most, since every camera goes to everybody in the room. */
const MOST_ON_STAGE = 8;
const GONE = ['This request is gone', '该申请已失效'] as const;

/** The app's names for the states of a request; those of guests who have left count as withdrawn. */
const APPLY_STATES: Record<Guest['status'], string> = {
  waiting: 'pending',
  approved: 'approved',
  connected: 'approved',
  rejected: 'rejected',
  left: 'cancelled',
};

/** Viewers on stage beside the host: their requests, the host's decisions, and their leaving. */
export function createStage({ store, im }: LocalContext, rooms: LiveRooms) {
  const { running, requireHost, imIdOf, onStage, guests } = rooms;
  const declines = createDeclines();
  const set = async ({ id, live, account }: Guest, status: Guest['status']): Promise<void> => {
    store.run('UPDATE live_guests SET status = ? WHERE id = ?', status, id);
    await rooms.updateRights(live, account);
  };
  const find = (id: string): Guest => {
    const guest = store.get<Guest>('SELECT * FROM live_guests WHERE id = ?', id);
    if (!guest) throw new Refusal(404, GONE);
    return guest;
  };
  const seated = (id: string): Guest => {
    const guest = find(id);
    if (guest.status === 'approved' || guest.status === 'connected') return guest;
    throw new Refusal(409, ['This seat is empty already', '已下麦']);
  };
  const own = (account: Account, linkId: string): Guest => {
    const guest = seated(linkId);
    if (guest.account !== account.id) throw new Refusal(403, 'This is somebody else’s seat');
    return guest;
  };

  return {
    apply(account: Account, id: string, reason: string) {
      const live = running(id);
      if (live.host === account.id) throw new Refusal(409, 'The host is on stage already');
      if (im.people.hasBlocked(imIdOf(live.host), account.imUserId)) {
        throw new Refusal(403, BLOCKED_BY_HOST);
      }
      if (declines.isFresh(id, account.id)) throw new Refusal(429, DECLINED);
      const open = guests(id, ['waiting', 'approved', 'connected']);
      const known = open.find((one) => one.account === account.id);
      const applyId = known?.id ?? randomBytes(12).toString('hex');
      if (!known) {
        store.run(
          `INSERT INTO live_guests (id, live, account, reason, status, askedAt)
           VALUES (?, ?, ?, ?, 'waiting', ?)`,
          ...[applyId, id, account.id, reason, Date.now()],
        );
      }
      return { applyId };
    },
    ownApply(account: Account, id: string) {
      const latest = store.get<Guest>(
        'SELECT * FROM live_guests WHERE live = ? AND account = ? ORDER BY askedAt DESC LIMIT 1',
        ...[id, account.id],
      );
      return latest ? { apply: { status: APPLY_STATES[latest.status], linkId: latest.id } } : {};
    },
    /** Open requests of viewers who are still in the room. */
    applies(host: Account, id: string) {
      requireHost(running(id), host);
      return guests(id, ['waiting']).flatMap(({ id: applyId, account, reason }) => {
        const applicantImUserId = imIdOf(account);
        return rooms.isHere(id, applicantImUserId) ? [{ applyId, applicantImUserId, reason }] : [];
      });
    },
    async decide(host: Account, applyId: string, isWelcome: boolean) {
      const guest = find(applyId);
      requireHost(running(guest.live), host);
      if (guest.status !== 'waiting') throw new Refusal(409, GONE);
      if (!isWelcome) {
        declines.add(guest.live, guest.account);
        return set(guest, 'rejected');
      }
      if (onStage(guest.live).length >= MOST_ON_STAGE) {
        throw new Refusal(409, ['There is no free seat on stage', '麦位已满']);
      }
      if (!rooms.isHere(guest.live, imIdOf(guest.account))) {
        throw new Refusal(409, 'linkmic_publish_grant_failed');
      }
      return set(guest, 'approved');
    },
    seats(id: string) {
      const live = running(id);
      const host = { linkId: `host-${id}`, imUserId: imIdOf(live.host), role: 'host' };
      return [
        { ...host, status: 'connected', layoutPosition: 0 },
        ...onStage(id).map((guest, index) => ({
          linkId: guest.id,
          imUserId: imIdOf(guest.account),
          role: 'guest',
          status: guest.status,
          layoutPosition: index + 1,
        })),
      ];
    },
    connected: (account: Account, linkId: string) => set(own(account, linkId), 'connected'),
    leave: (account: Account, linkId: string) => set(own(account, linkId), 'left'),
    takeOff(host: Account, linkId: string) {
      const guest = seated(linkId);
      requireHost(running(guest.live), host);
      return set(guest, 'left');
    },
  };
}
