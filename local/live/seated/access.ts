import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import { hashPassword, isPassword } from '@/local/accounts/passwords';
import { ok, Refusal } from '@/local/api/answers';
import { createRateLimit } from '@/local/api/rateLimit';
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

const TOO_OFTEN = ['Too many tries. Wait a minute.', '尝试次数过多，请稍后再试'] as const;
const SEARCH_MS = 30 * 60_000;
/** From this many wrong codes on, somebody is searching for a room's code, however many people send them. */
const MOST_IN_ROOM = 20;
/** Tries that each person has during such a search, so that those who know the code still get in. */
const MOST_IN_SEARCH = 2;

interface Guess {
  user: string;
  at: number;
}

interface OfRoom {
  Params: { room: string };
}

export type Access = ReturnType<typeof createAccess>;

/** Access codes of private live rooms. */
export function createAccess({ store, gate }: Pick<LocalContext, 'store' | 'gate'>) {
  /** The hash of the code that each person has entered, by room; a new code shuts them out again. */
  const named = new Map<string, Map<string, string>>();
  const mayTry = createRateLimit(10, 60_000);
  const guesses = new Map<string, Guess[]>();
  /** Counts a try as wrong until it proves right: simultaneous tries are limited like successive ones. */
  function guess(room: string, user: string): Guess {
    const now = performance.now();
    const recent = (guesses.get(room) ?? []).filter(({ at }) => at > now - SEARCH_MS);
    const own = recent.filter((one) => one.user === user);
    if (recent.length >= MOST_IN_ROOM && own.length >= MOST_IN_SEARCH) {
      throw new Refusal(429, TOO_OFTEN);
    }
    const made = { user, at: now };
    guesses.set(room, [...recent, made]);
    return made;
  }
  const hashOf = (room: string) =>
    store.get<{ hash: string }>('SELECT hash FROM live_room_codes WHERE room = ?', room)?.hash;
  const forget = (room: string) => {
    named.delete(room);
    guesses.delete(room);
    store.run('DELETE FROM live_room_codes WHERE room = ?', room);
  };

  return {
    hashOf,
    isOpenTo: ({ id, code }: SeatedRoom, user: string): boolean =>
      code === undefined || named.get(id)?.get(user) === code,
    /** Forgets the code of a live that has ended, unless the host has set one for the next already. */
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
        gate.requireAccount(request);
        return ok({ required: hashOf(request.params.room) !== undefined });
      });
      api.put<OfRoom>(path, async (request) => {
        const { imUserId } = gate.requireAccount(request);
        const { room } = request.params;
        own(room, imUserId);
        const hash = await hashPassword(newCode.parse(request.body).accessCode, {
          device: imUserId,
        });
        store.run(
          `INSERT INTO live_room_codes (room, hash) VALUES (?, ?)
           ON CONFLICT (room) DO UPDATE SET hash = excluded.hash`,
          ...[room, hash],
        );
        return ok({});
      });
      api.delete<OfRoom>(path, (request) => {
        own(request.params.room, gate.requireAccount(request).imUserId);
        forget(request.params.room);
        return ok({});
      });
      api.post<OfRoom>(`${path}/verify`, async (request) => {
        const { imUserId } = gate.requireAccount(request);
        const { room } = request.params;
        const { accessCode } = triedCode.parse(request.body);
        if (!mayTry(imUserId)) throw new Refusal(429, TOO_OFTEN);
        const hash = hashOf(room);
        if (hash === undefined) return ok({ verified: true });
        const made = guess(room, imUserId);
        const verified = await isPassword(accessCode, hash, { device: imUserId });
        if (verified) {
          const wrong = guesses.get(room)?.filter((one) => one !== made) ?? [];
          guesses.set(room, wrong);
          const people = named.get(room) ?? new Map<string, string>();
          named.set(room, people.set(imUserId, hash));
        }
        return ok({ verified });
      });
    },
  };
}
