import { randomUUID } from 'node:crypto';
import type { Server } from 'node:http';
import { acceptSockets } from '@/local/api/acceptSockets';
import { createRateLimit } from '@/local/api/rateLimit';
import type { RoomsReport, RoomsCommand, RoomsRunner } from './orders';
import { ABSENCE_MS, ALL_RIGHTS, type Presence, type Rooms } from './rooms';
import { startRoomsProcess } from './startRoomsProcess';
import { type ApiKey, type Grants, joinToken, readToken } from './tokens';

/** A client keeps its token for every new connection, so it lasts as long as the longest evening. */
const TOKEN_LIFE = '12h';
const TOKEN_LIFE_MS = 12 * 3_600_000;
/** Pause before a recording goes on in a new process: one that can't start must not be tried without end. */
const FILM_AGAIN_MS = 1000;

interface Film {
  room: string;
  person: string;
  nextPath(): string;
  takeRoom(bytes: number): void;
  /** The recording was stopped. */
  isOver?: boolean;
  onEnd?(): void;
}

/**
 * Rooms on this machine: checks tokens, and knows who is in which room. Pictures and sound pass through a process of
 * their own, which starts anew should it ever end.
 */
export function createOwnRooms(key: ApiKey, wsUrl: string, start = startRoomsProcess) {
  const listeners = new Set<(presence: Presence) => void>();
  const likers = new Set<(room: string, likes: number) => void>();
  /** The people in each room; those with a timer have to come back before it ends. */
  const people = new Map<string, Map<string, NodeJS.Timeout | undefined>>();
  const films = new Map<string, Film>();
  /** Since when tokens of a room, or of one person there, are void. */
  const endings = new Map<string, number>();
  let runner: RoomsRunner | undefined;
  let isClosed = false;

  function open(): RoomsRunner | undefined {
    if (!isClosed) runner ??= start(hear, beginAnew);
    return runner;
  }
  /** Sends an order if the process of the rooms runs; else there are no rooms that it could concern. */
  const tell = (order: RoomsCommand) => runner?.take(order);

  function notePresence({ kind, room, person }: Presence) {
    const here = people.get(room) ?? new Map<string, NodeJS.Timeout | undefined>();
    clearTimeout(here.get(person));
    if (kind === 'came') here.set(person, undefined);
    else here.delete(person);
    if (here.size > 0) people.set(room, here);
    else people.delete(room);
    for (const listener of listeners) listener({ kind, room, person });
  }

  function growFilm(id: string, bytes: number) {
    const film = films.get(id);
    if (!film || film.isOver) return;
    try {
      film.takeRoom(bytes);
    } catch (error) {
      console.error('[rooms] film', error);
      film.isOver = true;
      tell({ act: 'haltFilm', film: id });
    }
  }
  function endFilm(id: string) {
    const film = films.get(id);
    films.delete(id);
    film?.onEnd?.();
  }

  function hear(news: RoomsReport) {
    switch (news.kind) {
      case 'liked':
        return likers.forEach((take) => take(news.room, news.likes));
      case 'filmGrows':
        return growFilm(news.film, news.bytes);
      case 'filmEnded':
        return endFilm(news.film);
      default:
        return notePresence(news);
    }
  }

  function startFilm(id: string) {
    const film = films.get(id);
    if (!film) return;
    const { room, person, nextPath } = film;
    open()?.take({ act: 'film', film: id, room, person, path: nextPath() });
  }

  function beginAnew() {
    runner = undefined;
    for (const [room, here] of people) {
      for (const person of here.keys()) {
        clearTimeout(here.get(person));
        const leave = () => notePresence({ kind: 'left', room, person });
        if (!isClosed) here.set(person, setTimeout(leave, ABSENCE_MS));
      }
    }
    for (const [id, film] of [...films]) {
      if (isClosed || film.isOver || film.onEnd) endFilm(id);
      else setTimeout(() => startFilm(id), FILM_AGAIN_MS);
    }
    if (!isClosed) console.error('[rooms] all rooms had to begin anew');
  }

  function voidTokens(room: string, person = '') {
    const now = Date.now();
    // The eldest come first: to look through all of them each time would take longer with each.
    for (const [place, at] of endings) {
      if (at >= now - TOKEN_LIFE_MS) break;
      endings.delete(place);
    }
    const ended = JSON.stringify([room, person]);
    endings.delete(ended);
    endings.set(ended, now);
  }
  const isVoid = ({ sub, issuedAt, video: { room } }: Grants) =>
    ['', sub].some((person) => issuedAt < (endings.get(JSON.stringify([room, person])) ?? 0));

  async function check(token: string | null): Promise<Grants> {
    const grants = await readToken(token, key);
    if (isVoid(grants)) throw new Error('This token is void');
    return grants;
  }

  /** Limits how often somebody connects: each time costs everybody in the rooms some milliseconds. */
  const mayCome = createRateLimit(30, 10_000);

  const service: Required<Rooms> = {
    async admit(room, guest, rights = ALL_RIGHTS) {
      // Starts the process of the rooms, since the guest comes in a moment.
      open();
      return { wsUrl, token: await joinToken(room, guest, rights, key, TOKEN_LIFE) };
    },
    async allow(room, guest, rights) {
      const who = { room, person: guest.id };
      tell({ act: 'allow', ...who, rights });
      // Should all rooms begin anew, they come back with what they may do now.
      const token = await joinToken(room, guest, rights, key, TOKEN_LIFE);
      tell({ act: 'renewToken', ...who, token });
    },
    async remove(room, person) {
      voidTokens(room, person);
      tell({ act: 'remove', room, person });
    },
    async end(room) {
      voidTokens(room);
      tell({ act: 'end', room });
    },
    people: async (room) => [...(people.get(room)?.keys() ?? [])],
    watch(listener) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
    onLiked(take) {
      likers.add(take);
      return () => void likers.delete(take);
    },
    film(room, person, nextPath, takeRoom) {
      const id = randomUUID();
      const film: Film = { room, person, nextPath, takeRoom };
      films.set(id, film);
      startFilm(id);
      return {
        halt() {
          film.isOver = true;
          tell({ act: 'haltFilm', film: id });
        },
        end: () =>
          new Promise((resolve) => {
            if (!films.has(id)) return resolve();
            film.onEnd = resolve;
            if (runner) tell({ act: 'endFilm', film: id });
            else endFilm(id);
          }),
      };
    },
  };

  return {
    service,
    check,
    /** Starts the process of the rooms early, so that the first guest doesn't have to wait for it. */
    open: () => void open(),
    attach(server: Server) {
      acceptSockets(server, '/rtc', async (request, _line, head) => {
        const { headers, socket: line } = request;
        const query = new URL(request.url ?? '', 'http://rooms').searchParams;
        const grants = await check(query.get('access_token')).catch(() => undefined);
        const refusal = !grants
          ? '401 Unauthorized'
          : !mayCome(grants.sub) && '429 Too Many Requests';
        if (refusal || !grants) {
          line.end(`HTTP/1.1 ${refusal}\r\nConnection: close\r\n\r\n`);
          return;
        }
        const entry = { act: 'enter', grants, query: String(query), headers } as const;
        const rooms = open();
        // A socket that nobody takes would keep the services from stopping.
        if (rooms) rooms.take({ ...entry, head: head.toString('base64') }, line);
        else line.destroy();
      });
    },
    /** Breaks a person's signalling connection, as a lost network does. */
    cutLine: (person: string) => tell({ act: 'cutLine', person }),
    async close() {
      isClosed = true;
      await runner?.close();
      for (const here of people.values()) here.forEach((timer) => clearTimeout(timer));
    },
  };
}
