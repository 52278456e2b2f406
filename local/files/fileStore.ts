import { createWriteStream, type WriteStream } from 'node:fs';
import { mkdir, open, readdir, readFile, rename, rm, stat } from 'node:fs/promises';
import { randomBytes } from 'node:crypto';
import { join } from 'node:path';
import type { Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import staticFiles from '@fastify/static';
import type { FastifyInstance } from 'fastify';
import { Refusal } from '@/local/api/answers';
import { createConcurrencyLimit } from '@/local/api/concurrencyLimit';
import type { Migration, Store } from '@/local/store/database';
import { freeBytes, KEPT_FREE } from '@/local/store/diskQuota';
import { pointsOfFilm } from './films';
import { isTooLargeToDraw, pointsOf } from './pictures';
import { fileIn } from './shownPictures';

/** Kinds that a browser may show; none of them can run a script. Everything else is only downloaded. */
const SHOWN: Record<string, string> = {
  'image/jpeg': 'jpg',
  'image/png': 'png',
  'image/gif': 'gif',
  'image/webp': 'webp',
  'video/mp4': 'mp4',
  'video/webm': 'webm',
  'video/quicktime': 'mov',
  'audio/mpeg': 'mp3',
  'audio/mp4': 'm4a',
  'audio/aac': 'aac',
  'audio/webm': 'weba',
  'audio/ogg': 'ogg',
  'audio/wav': 'wav',
};

export const LARGEST_FILE = 200 * 1024 * 1024;
const MOST_OF_ONE = 2 * 1024 * 1024 * 1024;
/** The part of `MOST_OF_ONE` that recordings may take, so that their owner can still send files. */
const MOST_FILMED = 1.5 * 1024 * 1024 * 1024;
/** Bytes reserved beyond what has come of a file: a size that is only announced takes little from others. */
const AHEAD = 4 * 1024 * 1024;
/** The part of the free space that is reserved ahead for all files together; beyond it, each has `LEAST_AHEAD`. */
const KEPT_AHEAD = 1 / 4;
const LEAST_AHEAD = 64 * 1024;
/** The smallest file takes so much of a disk. */
const BLOCK = 4096;
/** An upload that brings less than this within `PATIENCE_MS` is given up, and its reserved space is free again. */
const LEAST_SENT = 8 * 1024;
const PATIENCE_MS = 30_000;
/** Pictures checked at once, since each is in memory as a whole. */
const MOST_CHECKED = 2;

export const fileMigrations: Migration[] = [
  {
    name: 'files: whose they are',
    sql: `
      CREATE TABLE files (name TEXT PRIMARY KEY, owner TEXT NOT NULL, size INTEGER NOT NULL);
      CREATE INDEX files_by_owner ON files (owner, size);
    `,
  },
  {
    name: 'files: how many points a picture has',
    sql: 'ALTER TABLE files ADD COLUMN points INTEGER NOT NULL DEFAULT 0',
  },
];

interface FileFacts {
  /** The name under which a reader saves the file. */
  name?: string;
  limit?: number;
  /** The IM user id of the owner, whose space it takes; that of the services when left out. */
  owner?: string;
  /** The announced size in bytes: a file without room is refused before it is sent. */
  size?: number;
  /** Checks the whole file before it is kept; throws to refuse it. */
  check?(bytes: Buffer): void;
}

export interface KeptFile {
  url: string;
  size: number;
}

export class FileTooLargeError extends Refusal {
  override name = 'FileTooLargeError';
  constructor(message: string) {
    super(413, message);
  }
}

export type FileStore = ReturnType<typeof createFileStore>;

const HEAD = 1024 * 1024;

async function beginningOf(path: string, size: number): Promise<Buffer> {
  const file = await open(path);
  try {
    const { bytesRead, buffer } = await file.read({
      buffer: Buffer.alloc(Math.min(size + 1, HEAD)),
    });
    return buffer.subarray(0, bytesRead);
  } finally {
    await file.close();
  }
}

/** The points of a film that is too large to draw. Others have 0, with which no file can be a profile picture. */
async function pointsOfHugeFilm(path: string): Promise<number> {
  const points = await pointsOfFilm(path);
  return isTooLargeToDraw(points) ? points : 0;
}

const diskIsFull = () =>
  new Refusal(507, [
    'There is no room left for files on this server',
    '服务器空间不足，暂时无法发送文件',
  ]);

/** Stores uploaded files under names that nobody can guess, until their owner's account is deleted. */
export function createFileStore(
  store: Store,
  dataFolder: string,
  origin: () => string,
  freeOn = freeBytes,
) {
  const folder = join(dataFolder, 'files');
  /** Space taken by each owner; uploads count as soon as they are announced. */
  const taken = new Map<string, number>();
  const takenBy = (owner: string) =>
    taken.get(owner) ??
    store.get<{ size: number }>(
      'SELECT coalesce(sum(size + ?), 0) AS size FROM files WHERE owner = ?',
      BLOCK,
      owner,
    )?.size ??
    0;
  /** Running uploads, with the space that each still needs. */
  const coming = new Set<() => number>();
  const inTurn = createConcurrencyLimit(MOST_CHECKED);
  const promised = () => [...coming].reduce((sum, needed) => sum + needed(), 0);

  /**
   * Reserves space for an upload from its beginning: many at once take no more than one after the other. `written`
   * tells how much of it the disk has already.
   */
  const reserve = (owner: string, announced: number, written: () => number) => {
    let size = 0;
    const needed = () => Math.max(0, size - written());
    const change = (by: number) => {
      taken.set(owner, Math.max(0, takenBy(owner) + by));
      size += by;
    };
    const freeRoom = () => freeOn(folder) - KEPT_FREE;
    const requireRoom = (more: number) => {
      const left = freeRoom() - promised() - more;
      if (left < 0) throw diskIsFull();
      // On a small disk, one account leaves as much to all others as it has taken itself.
      if (owner && takenBy(owner) + more > Math.min(MOST_OF_ONE, left)) {
        throw new Refusal(507, [
          'Your files take all the room that one account may have',
          '你的文件已占满账号可用的空间',
        ]);
      }
    };
    const growTo = (come: number) => {
      if (size > 0 && come <= size) return;
      const isMuchAhead = promised() + AHEAD > freeRoom() * KEPT_AHEAD;
      const ahead = isMuchAhead ? LEAST_AHEAD : AHEAD;
      const more = Math.max(come, Math.min(come + ahead, announced || Infinity)) - size;
      requireRoom(more);
      change(more);
    };
    requireRoom(announced);
    growTo(0);
    coming.add(needed);
    return {
      growTo,
      /** `kept` is what the file takes in the end, if it stays. */
      end(kept: number) {
        change(kept - size);
        coming.delete(needed);
      },
    };
  };

  return {
    async keep(
      bytes: Readable,
      contentType = '',
      { name = '', limit = LARGEST_FILE, owner = '', size: announced, check }: FileFacts = {},
    ): Promise<KeptFile> {
      await mkdir(folder, { recursive: true });
      let output: WriteStream | undefined;
      const room = reserve(owner, announced ?? 0, () => output?.bytesWritten ?? 0);
      const plainType = contentType.split(';')[0]?.trim().toLowerCase() ?? '';
      const file = `${randomBytes(16).toString('hex')}.${SHOWN[plainType] ?? 'bin'}`;
      const unfinished = join(folder, `${file}.part`);
      let size = 0;
      let kept = 0;
      const patience = setTimeout(() => {
        bytes.destroy(new Refusal(408, 'This file has stopped coming'));
      }, PATIENCE_MS);
      let sinceRefresh = 0;
      bytes.on('data', (chunk: Buffer) => {
        sinceRefresh += chunk.length;
        if (sinceRefresh >= LEAST_SENT) {
          sinceRefresh = 0;
          patience.refresh();
        }
        size += chunk.length;
        if (size > limit) bytes.destroy(new FileTooLargeError('This file is too large'));
        try {
          room.growTo(size);
        } catch (error) {
          bytes.destroy(error as Error);
        }
      });
      try {
        output = createWriteStream(unfinished);
        await pipeline(bytes, output);
        clearTimeout(patience);
        if (check) await inTurn(async () => check(await readFile(unfinished)), owner);
        const points =
          pointsOf(await beginningOf(unfinished, size)) || (await pointsOfHugeFilm(unfinished));
        await rename(unfinished, join(folder, file));
        store.run('INSERT INTO files VALUES (?, ?, ?, ?)', file, owner, size, points);
        kept = size + BLOCK;
      } catch (error) {
        await rm(unfinished, { force: true });
        throw error;
      } finally {
        clearTimeout(patience);
        room.end(kept);
      }
      const query = name ? `?name=${encodeURIComponent([...name].slice(0, 200).join(''))}` : '';
      return { url: `${origin()}/files/${file}${query}`, size };
    },

    /** Throws where an account's files leave no room for a recording, or for `size` more bytes of one. */
    requireFilmRoom(owner: string, size = 0) {
      if (takenBy(owner) + size <= MOST_FILMED) return;
      throw new Refusal(507, [
        'There is no room for another recording. Delete a replay, or go live without recording.',
        '录制空间不足，请删除一个回放，或关闭录制后开播',
      ]);
    },
    /** Counts more bytes of a recording, which lies in another folder, among its owner's files. */
    growFilm(name: string, owner: string, size: number) {
      this.requireFilmRoom(owner, size);
      reserve(owner, size, () => size).end(size);
      store.run(
        `INSERT INTO files VALUES (?, ?, ?, 0)
         ON CONFLICT (name) DO UPDATE SET size = size + excluded.size`,
        ...[name, owner, size],
      );
    },
    forgetFilm(name: string) {
      const film = store.get<{ owner: string; size: number }>(
        'SELECT owner, size FROM files WHERE name = ?',
        name,
      );
      if (!film) return;
      taken.set(film.owner, Math.max(0, takenBy(film.owner) - film.size));
      store.run('DELETE FROM files WHERE name = ?', name);
    },

    /** Deletes all files of an account. */
    async forget(owner: string): Promise<void> {
      const files = store.all<{ name: string }>('SELECT name FROM files WHERE owner = ?', owner);
      for (const { name } of files) {
        await rm(join(folder, name), { force: true });
        store.run('DELETE FROM files WHERE name = ?', name);
      }
      taken.delete(owner);
    },

    /** The bytes behind an address of a file that lies here; undefined for any other. */
    async read(url: string, limit: number): Promise<Buffer | undefined> {
      const file = fileIn(url);
      const known = file && (await stat(join(folder, file)).catch(() => undefined));
      if (!known) return undefined;
      if (known.size > limit) throw new FileTooLargeError('This file is too large');
      return readFile(join(folder, file));
    },

    async serve(server: FastifyInstance) {
      await mkdir(folder, { recursive: true });
      // Deletes unfinished uploads of the last run; phones send them again, under another name.
      for (const file of await readdir(folder)) {
        if (file.endsWith('.part')) await rm(join(folder, file), { force: true });
      }
      await server.register(staticFiles, {
        root: folder,
        serve: false,
        decorateReply: true,
        immutable: true,
        maxAge: '365d',
      });
      server.get<{ Params: { file: string }; Querystring: { name?: string } }>(
        '/files/:file',
        (request, reply) => {
          const { file } = request.params;
          if (!/^[0-9a-f]{32}\.\w+$/.test(file)) return reply.code(404).send();
          reply.header('X-Content-Type-Options', 'nosniff');
          reply.header('Cross-Origin-Resource-Policy', 'cross-origin');
          if (file.endsWith('.bin')) {
            const name = encodeURIComponent(request.query.name ?? file);
            reply.header('Content-Disposition', `attachment; filename*=UTF-8''${name}`);
          }
          return reply.sendFile(file);
        },
      );
    },
  };
}
