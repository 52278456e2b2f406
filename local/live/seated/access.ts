import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import { hashPassword, isPassword } from '@/local/accounts/passwords';
import { ok, Refusal } from '@/local/api/answers';
import { createBrake } from '@/local/api/brake';
import type { LocalContext } from '@/local/service';
import type { Migration } from '@/local/store/database';
import type { SeatedRoom } from './records';
import { roomIdOf } from './rooms';

export const accessMigration: Migration = {
  name: 'access codes of live rooms',
  sql: 'CREATE TABLE live_room_codes (room TEXT PRIMARY KEY, hash TEXT NOT NULL) WITHOUT ROWID',
};

const LONGEST = 64;
const newCode = z.object({ accessCode: z.string().trim().min(4).max(LONGEST) });
const triedCode = z.object({ accessCode: z.string().trim().max(LONGEST) });

interface OfRoom {
  Params: { room: string };
}

export type Access = ReturnType<typeof createAccess>;

/** Who may come into private rooms: their hosts, and whoever has named the code. */
export function createAccess({ store, gate }: Pick<LocalContext, 'store' | 'gate'>) {
  /** Which code somebody has named, by room and person: another one closes the door again. */
  const named = new Map<string, Map<string, string>>();
  const mayTry = createBrake(10, 60_000);
  const hashOf = (room: string) =>
    store.get<{ hash: string }>('SELECT hash FROM live_room_codes WHERE room = ?', room)?.hash;
  const forget = (room: string) => {
    named.delete(room);
    store.run('DELETE FROM live_room_codes WHERE room = ?', room);
  };

  return {
    hashOf,
    isOpenTo: ({ id, code }: SeatedRoom, user: string): boolean =>
      code === undefined || named.get(id)?.get(user) === code,
    /** A code belongs to one live; there may be one for the next already. */
    release({ id, code }: SeatedRoom): void {
      if (code !== undefined && hashOf(id) === code) forget(id);
    },
    forget,
    register(api: FastifyInstance) {
      const path = '/api/live/rooms/:room/access';
      const own = (room: string, host: string) => {
        if (room !== roomIdOf(host))
          throw new Refusal(403, ['Only the host can do this', '仅主播可操作']);
      };
      api.get<OfRoom>(path, (request) => {
        gate.asking(request);
        return ok({ required: hashOf(request.params.room) !== undefined });
      });
      api.put<OfRoom>(path, async (request) => {
        const { imUserId } = gate.asking(request);
        const { room } = request.params;
        own(room, imUserId);
        const hash = await hashPassword(newCode.parse(request.body).accessCode, imUserId);
        store.run(
          `INSERT INTO live_room_codes (room, hash) VALUES (?, ?)
           ON CONFLICT (room) DO UPDATE SET hash = excluded.hash`,
          ...[room, hash],
        );
        return ok({});
      });
      api.delete<OfRoom>(path, (request) => {
        own(request.params.room, gate.asking(request).imUserId);
        forget(request.params.room);
        return ok({});
      });
      api.post<OfRoom>(`${path}/verify`, async (request) => {
        const { imUserId } = gate.asking(request);
        const { room } = request.params;
        const { accessCode } = triedCode.parse(request.body);
        if (!mayTry(imUserId)) {
          throw new Refusal(429, ['Too many tries. Wait a minute.', '尝试次数过多，请稍后再试']);
        }
        const hash = hashOf(room);
        const verified = hash === undefined || (await isPassword(accessCode, hash, imUserId));
        if (hash !== undefined && verified) {
          const people = named.get(room) ?? new Map<string, string>();
          named.set(room, people.set(imUserId, hash));
        }
        return ok({ verified });
      });
    },
  };
}
