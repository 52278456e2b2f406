/*
 * Holds the schemas, paths and page settings that calls about posts, users, follows and news have
 * in common.
 */
import * as z from 'zod/mini';
import {
  count,
  listOf,
  transformed,
  maybeText,
  type Schema,
  text,
} from '@/foundation/schemas/schemas';
import { socialTaskReward } from './reward';

/** A page of a list; its `nextCursor` asks for the next one, null ends it. */
export interface SocialCursorPage<T> {
  items: T[];
  nextCursor: string | null;
}

export const MOST_A_PAGE = 20;

/**
 * A malformed reward becomes undefined, so that it can't spoil the answer around it.
 */
export const reward = z.catch(z.optional(socialTaskReward), undefined);
/**
 * Cuts fractions off towards zero: 3.7 becomes 3.
 */
export const wholeCount = transformed(count, Math.trunc);

export const pageOf = <T>(item: Schema<T>): Schema<SocialCursorPage<T>> =>
  z.object({ items: listOf(item), nextCursor: maybeText });

export const person = z.object({ userId: text, name: text, profileImage: maybeText });

/**
 * Only `named` is encoded; `what` is appended as it is and has to bring its own slash.
 */
export const socialPath = (kind: 'posts' | 'users' | 'follow' | 'news', named: string, what = '') =>
  `/api/social/${kind}/${encodeURIComponent(named)}${what}`;
export const pageQuery = (cursor?: string | null) => ({ limit: MOST_A_PAGE, cursor });

export interface PageOptions {
  cursor?: string | null;
  signal?: AbortSignal;
}
