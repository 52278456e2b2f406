import type { InfiniteData } from '@tanstack/react-query';
import type { SocialCursorPage } from '@/foundation/api/social/socialCalls';
import type { SocialPost } from '@/foundation/api/social/posts.types';

export type Cursor = string | null;
export type PostPages = InfiniteData<SocialCursorPage<SocialPost>, Cursor>;

/** The cursor of each page comes with the page before; null is for the first. */
export const cursorPagination = {
  initialPageParam: null as Cursor,
  getNextPageParam: ({ nextCursor }: SocialCursorPage<unknown>): Cursor => nextCursor,
};

/** All loaded entries, each once: new ones move the pages, so an entry may stand on two. */
export function flattenPages<T extends { id: string }>(
  data: { pages: readonly { items: readonly T[] }[] } | undefined,
): T[] {
  const items = new Map<string, T>();
  for (const page of data?.pages ?? []) for (const item of page.items) items.set(item.id, item);
  return [...items.values()];
}
