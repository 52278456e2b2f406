import { createWriteStream } from 'node:fs';
import { mkdir, readdir, readFile, rename, rm, stat, statfs } from 'node:fs/promises';
import { randomBytes } from 'node:crypto';
import { join } from 'node:path';
import type { Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import staticFiles from '@fastify/static';
import type { FastifyInstance } from 'fastify';
import { Refusal } from '@/local/api/answers';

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
/** Files leave room on the disk, so that people can still write to each other. */
const KEPT_FREE = 300 * 1024 * 1024;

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

/** Keeps uploaded bytes for good, under names that nobody can guess. */
export function createFileStore(dataFolder: string, origin: () => string) {
  const folder = join(dataFolder, 'files');
  return {
    async keep(
      bytes: Readable,
      contentType = '',
      name = '',
      limit = LARGEST_FILE,
    ): Promise<KeptFile> {
      await mkdir(folder, { recursive: true });
      const { bavail, bsize } = await statfs(folder);
      if (bavail * bsize < KEPT_FREE) throw new Error('The disk is full');
      const plainType = contentType.split(';')[0]?.trim().toLowerCase() ?? '';
      const file = `${randomBytes(16).toString('hex')}.${SHOWN[plainType] ?? 'bin'}`;
      const unfinished = join(folder, `${file}.part`);
      let size = 0;
      bytes.on('data', (chunk: Buffer) => {
        size += chunk.length;
        if (size > limit) bytes.destroy(new FileTooLargeError('This file is too large'));
      });
      try {
        await pipeline(bytes, createWriteStream(unfinished));
        await rename(unfinished, join(folder, file));
      } catch (error) {
        await rm(unfinished, { force: true });
        throw error;
      }
      const query = name ? `?name=${encodeURIComponent([...name].slice(0, 200).join(''))}` : '';
      return { url: `${origin()}/files/${file}${query}`, size };
    },

    /** The bytes behind an address of a file that lies here; undefined for any other. */
    async read(url: string, limit: number): Promise<Buffer | undefined> {
      const [, file] = /\/files\/([0-9a-f]{32}\.\w+)(?:\?|$)/.exec(url) ?? [];
      const known = file && (await stat(join(folder, file)).catch(() => undefined));
      if (!known) return undefined;
      if (known.size > limit) throw new FileTooLargeError('This file is too large');
      return readFile(join(folder, file));
    },

    async serve(server: FastifyInstance) {
      await mkdir(folder, { recursive: true });
      // What was under way when the services were killed comes again under another name.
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
