/*
 * Reads and sends appeals against penalties, along two paths. The queries for a user's own appeals
 * share the first element of their keys, so invalidating `appealsKey` reaches them all. The
 * account calls send an appeal token in a header in place of a session. Answers pass through
 * schemas that turn many unreadable fields into empty values, so callers must expect "" and null.
 * Sending an appeal leaves the cached lists as they are.
 */
import { queryOptions } from '@tanstack/react-query';
import * as z from 'zod/mini';
import {
  flag,
  id,
  listOf,
  transformed,
  maybeText,
  text,
  type Schema,
} from '@/foundation/schemas/schemas';
import { APPEAL_STATES, type EligibleViolation, type UgcAppeal } from './appeals.types';
import { api } from './client';

/** Servers send times as text or in milliseconds. */
const time: Schema<string> = z.catch(
  z.pipe(
    z.union([z.string(), z.number().check(z.positive())]),
    z.transform((sent: string | number) =>
      typeof sent === 'number' ? new Date(sent).toISOString() : sent,
    ),
  ),
  '',
);

/**
 * `violationId` has no fallback here: an entry without one fails its schema, since an appeal has
 * to name its violation. The schemas below fall back to "" instead.
 */
const eligible: Schema<EligibleViolation> = z.object({
  violationId: id,
  penaltyAction: text,
  reason: text,
  reasonLabel: text,
  createdAt: time,
  appealDeadlineLabel: maybeText,
});

const appeal: Schema<UgcAppeal> = z.object({
  id: z.catch(id, ''),
  violationId: z.catch(id, ''),
  status: z.catch(z.nullable(z.enum(APPEAL_STATES)), null),
  reason: text,
  penaltyAction: text,
  createdAt: time,
  reviewedAt: time,
  reviewerNote: text,
});

/**
 * Takes the list out of its `{ items }` wrapper, so that callers get a bare array.
 */
const itemsOf = <T>(item: Schema<T>) =>
  transformed(z.object({ items: listOf(item) }), ({ items }) => items);

/**
 * Only page 1 is requested, so this is also the most appeals that the list asks for.
 */
const MOST_APPEALS = 50;
const APPEALS = ['appeals'] as const;
export const appealsKey = APPEALS;

export const eligibleAppealsQuery = queryOptions({
  queryKey: [...APPEALS, 'eligible'],
  queryFn: ({ signal }) =>
    api.get('/api/ugc/appeals/eligible', {
      read: itemsOf(eligible),
      signal,
      failed: 'appeal.loadFailed',
    }),
});

export const myAppealsQuery = queryOptions({
  queryKey: [...APPEALS, 'mine'],
  queryFn: ({ signal }) =>
    api.get('/api/ugc/appeals', {
      query: { page: 1, limit: MOST_APPEALS },
      read: itemsOf(appeal),
      signal,
      failed: 'appeal.loadFailed',
    }),
});

/** One of the user's appeals as it stands now, such as after a decision. */
export const appealQuery = (id: string) =>
  queryOptions({
    queryKey: [...APPEALS, 'one', id],
    // The list that leads here is read again at each visit, and may know more than an earlier answer.
    gcTime: 0,
    // Encoding keeps an id with a slash or a question mark within its one path segment.
    queryFn: ({ signal }) =>
      api.get(`/api/ugc/appeals/${encodeURIComponent(id)}`, {
        read: appeal,
        signal,
        failed: 'appeal.loadFailed',
      }),
  });

interface NewAppeal {
  violationId: string;
  reason: string;
  evidenceImages?: readonly string[];
}

/**
 * The reason goes out trimmed. Without images the body has no `evidenceImages` at all, because
 * spreading `false` adds no key.
 */
export const submitAppeal = ({ violationId, reason, evidenceImages = [] }: NewAppeal) =>
  api.post(
    '/api/ugc/appeals',
    { violationId, reason: reason.trim(), ...(evidenceImages.length > 0 && { evidenceImages }) },
    { read: appeal, failed: 'appeal.submit.retry' },
  );

/** A penalty of an account that can't be used. */
export interface AccountPenalty {
  violationId: string;
  penaltyAction: string;
  reason: string;
  reasonLabel: string;
  createdAt: string;
  appealDeadlineAt: string;
  canAppeal: boolean;
  appeal: UgcAppeal | null;
}

export interface AccountAppealInfo {
  accountStatus: string;
  items: AccountPenalty[];
}

/**
 * An appeal that can't be read becomes null, just like no appeal, so the penalty around it is
 * still delivered.
 */
const accountPenalty: Schema<AccountPenalty> = z.object({
  violationId: z.catch(id, ''),
  penaltyAction: text,
  reason: text,
  reasonLabel: text,
  createdAt: time,
  appealDeadlineAt: time,
  canAppeal: flag,
  appeal: z.catch(z.nullable(appeal), null),
});
const accountAppeal: Schema<AccountAppealInfo> = z.object({
  accountStatus: text,
  items: listOf(accountPenalty),
});

/** Without a session: people who can't sign in appeal with the token that came with the refusal. */
const byToken = (appealToken: string) => ({
  token: null,
  headers: { 'x-appeal-token': appealToken },
});

export const fetchAccountAppeal = (
  appealToken: string,
  signal?: AbortSignal,
): Promise<AccountAppealInfo> =>
  api.get('/api/ugc/account-appeal', {
    ...byToken(appealToken),
    signal,
    read: accountAppeal,
    failed: 'accountAppeal.loadError',
  });

export const submitAccountAppeal = (
  appealToken: string,
  violationId: string,
  reason: string,
): Promise<void> =>
  api.post(
    '/api/ugc/account-appeal',
    { violationId, reason: reason.trim() },
    { ...byToken(appealToken), failed: 'accountAppeal.submitError' },
  );
