import { createReadStream, readdirSync } from 'node:fs';
import { join } from 'node:path';
import type { Account } from '@/local/accounts/accounts';
import { createDiscover } from '@/local/discover/discover';
import type { Picture, Post } from '@/local/discover/records';
import type { LocalContext } from '@/local/service';
import { seededFollows, seededPosts } from './momentsTalk';
import { seededNews } from './newsTalk';

const HOUR_MS = 3_600_000;
const MINUTE_MS = 60_000;
const FOLDER = join(import.meta.dirname, 'media', 'moments');

export type MomentPictures = ReadonlyMap<string, Picture>;

/** Stores the pictures of the seeded posts and news. */
export async function keepMomentPictures({ files }: LocalContext): Promise<MomentPictures> {
  const pictures = new Map<string, Picture>();
  for (const file of readdirSync(FOLDER)) {
    const kept = await files.keep(createReadStream(join(FOLDER, file)), 'image/jpeg');
    pictures.set(file.replace('.jpg', ''), { url: kept.url, mime: 'image/jpeg', bytes: kept.size });
  }
  return pictures;
}

/** Writes a month of posts, likes, comments, follows and news. */
export function seedMoments(
  context: LocalContext,
  people: ReadonlyMap<string, Account>,
  pictures: MomentPictures,
  logo: string,
): void {
  const room = createDiscover(context);
  const vorna = context.accounts.create({
    name: 'Vorna',
    vornaId: 'vorna_news',
    profileImage: logo,
    description: 'News from the people who make Vorna',
  });
  room.follows.makeOfficial(vorna);
  const find = (key: string) => {
    const account = key === 'vorna' ? vorna : people.get(key);
    if (!account) throw new Error(`Nobody here is called ${key}`);
    return account;
  };
  const pictureOf = (name: string) => {
    const picture = pictures.get(name);
    if (!picture) throw new Error(`There is no picture ${name}`);
    return picture;
  };
  const namesIn = (list = '') => list.split(' ').filter(Boolean);
  const now = Date.now();

  for (const [key, followed] of Object.entries(seededFollows)) {
    for (const other of namesIn(followed)) {
      room.follow(find(key), find(other), true, now - 700 * HOUR_MS);
    }
  }
  const named = new Map<string, Post>();
  for (const seeded of seededPosts) {
    const author = find(seeded.by);
    const createdAt = now - seeded.hoursAgo * HOUR_MS;
    const post = room.posts.create(author, {
      body: seeded.body,
      visibility: seeded.visibility,
      media: (seeded.pictures ?? []).map(pictureOf),
      repostOf: named.get(seeded.repostOf ?? ''),
      createdAt,
    });
    if (seeded.name) named.set(seeded.name, post);
    context.store.run('UPDATE posts SET views = ? WHERE id = ?', seeded.views, post.id);
    const fans = namesIn(seeded.likes).filter((key) => key !== seeded.by);
    fans.forEach((key, at) => room.like(post, find(key), createdAt + (at + 1) * 3 * MINUTE_MS));
    let head: number | undefined;
    for (const [at, line] of (seeded.comments ?? []).entries()) {
      const [, key = '', arrow, words = ''] = /^(\w+): (>?)(.*)$/s.exec(line) ?? [];
      const answered = arrow ? head : undefined;
      const time = createdAt + (at + 1) * 5 * MINUTE_MS;
      const comment = room.comment(post, find(key), words, answered, Math.min(time, now));
      if (!arrow) head = comment.id;
    }
  }
  // Notifications up to yesterday are read; newer ones wait for their people.
  const yesterday = now - 24 * HOUR_MS;
  context.store.run('UPDATE post_notices SET isRead = 1 WHERE createdAt < ?', yesterday);

  for (const { hoursAgo, cover, ...news } of seededNews) {
    const coverUrl = cover && pictureOf(cover).url;
    room.news.add({ ...news, coverUrl, publishedAt: now - hoursAgo * HOUR_MS });
  }
}
