import { randomBytes } from 'node:crypto';
import { createReadStream } from 'node:fs';
import { copyFile, mkdir } from 'node:fs/promises';
import { join } from 'node:path';
import type { Account } from '@/local/accounts/accounts';
import type { FileStore } from '@/local/files/fileStore';
import { addReplay } from '@/local/live/records';
import { KEPT_MS, replayFolder } from '@/local/live/replays';
import type { LocalSettings } from '@/local/settings';
import type { Store } from '@/local/store/database';

const DAY_MS = 86_400_000;

/** Lives of the last weeks; the film of the eldest is gone already. */
const REPLAYS = [
  {
    id: 'night-train',
    host: 'maya',
    title: 'Last light from the night train',
    media: 'nightTrain',
    seconds: 26,
    plays: 214,
    daysAgo: 2,
  },
  {
    id: 'paper-plane',
    host: 'leo',
    title: 'One sheet, five folds, and it flies',
    media: 'paperPlane',
    seconds: 27,
    plays: 1204,
    daysAgo: 6,
  },
  {
    id: 'lake-rain',
    host: 'wen',
    title: '西湖边，听雨',
    media: 'lakeRain',
    seconds: 28,
    plays: 96,
    daysAgo: 27.5,
  },
  {
    id: 'print-fair',
    host: 'maya',
    title: 'Print fair, first evening',
    media: null,
    seconds: 1810,
    plays: 58,
    daysAgo: 33,
  },
] as const;

const mediaFile = (name: string) => new URL(`./media/${name}`, import.meta.url);

/** Copies the films and covers of the replays to where the services look for them. */
export async function prepareReplays(files: FileStore, settings: LocalSettings) {
  await mkdir(replayFolder(settings), { recursive: true });
  const keep = async (media: string) => {
    const film = `${randomBytes(16).toString('hex')}.mp4`;
    await copyFile(mediaFile(`${media}.mp4`), join(replayFolder(settings), film));
    const cover = createReadStream(mediaFile(`${media}.jpg`));
    return { film, coverUrl: (await files.keep(cover, 'image/jpeg')).url };
  };
  return Promise.all(
    REPLAYS.map(async ({ media, ...replay }) => ({
      ...replay,
      ...(media ? await keep(media) : { film: null, coverUrl: null }),
    })),
  );
}

export function seedReplays(
  store: Store,
  replays: Awaited<ReturnType<typeof prepareReplays>>,
  people: ReadonlyMap<string, Account>,
): void {
  for (const { id, host, title, film, coverUrl, seconds, plays, daysAgo } of replays) {
    const createdAt = Date.now() - daysAgo * DAY_MS;
    addReplay(store, {
      id,
      live: id,
      host: people.get(host)?.id ?? 0,
      title,
      coverUrl,
      film,
      plays,
      status: film ? 'ready' : 'expired',
      reason: null,
      durationSec: seconds,
      createdAt,
      changedAt: createdAt,
      expireAt: createdAt + KEPT_MS,
    });
  }
}
