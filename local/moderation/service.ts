/*
 * Takes in reports and appeals over HTTP and puts the parts of moderation together. A request
 * first has to yield an account, from its session or from an appeal token; then its form is
 * checked, and only then is anything stored. Reports, penalties and appeals are created once in
 * register and shared by the public paths and the control paths, so a decision made there works on
 * the same records. The control paths exist only where the settings ask for them.
 */
import type { FastifyInstance, FastifyRequest } from 'fastify';
import { z } from 'zod';
import { ok, Refusal } from '@/local/api/answers';
import { createRateLimit } from '@/local/api/rateLimit';
import type { LocalContext, Service } from '@/local/service';
import { appealMigrations, createAppeals, type Appeals } from './appeals';
import { createPenalties, violationMigrations, type Penalties } from './penalties';
import { createReports, reportMigrations, type Reports } from './reports';
import { createReview } from './review';
import { registerReviewDoor } from './reviewDoor';

/**
 * Trims before it measures: 127 characters with three spaces around them pass a limit of 128, and
 * a text of spaces alone fails a later min(1).
 */
const text = (longest: number) => z.string().trim().max(longest);

const reportForm = z.object({
  targetImUserId: text(128).min(1),
  reason: z.enum(['spam', 'harassment', 'hate_speech', 'sexual_content', 'scam', 'other']),
  source: z.literal('block').optional(),
  targetType: z.enum(['user', 'live_room', 'post']).default('user'),
  liveId: text(160).optional(),
  targetPostId: text(64).optional(),
  conversationId: text(160).optional(),
  detail: text(2000).optional(),
  evidenceMessages: z
    .array(
      z.object({
        msgId: text(200).min(1),
        msgType: text(64).optional(),
        fromUserId: text(128).optional(),
        text: text(500).optional(),
        timestamp: z.number().int().optional(),
      }),
    )
    .max(50)
    .default([]),
  evidenceImages: z
    .array(z.url({ protocol: /^https?$/ }).max(2000))
    .max(9)
    .default([]),
});

function registerReports(
  api: FastifyInstance,
  { gate, accounts, store }: LocalContext,
  reports: Reports,
  { posts }: Penalties,
) {
  // One person's reports must not bury those of the others.
  const mayReport = createRateLimit(30, 3_600_000);
  api.post('/api/ugc/reports', (request) => {
    const reporter = gate.requireAccount(request);
    const report = reportForm.parse(request.body);
    const { targetType, targetPostId } = report;
    // May be undefined. A report about a user is stored even so, and decideReport can dismiss it
    // but not penalise anybody while the id leads nowhere. For a post, an unknown target never
    // equals the author and is refused below.
    const target = accounts.byAnyId(report.targetImUserId);
    if (targetType === 'post') {
      if (!targetPostId) throw new Refusal(400, 'targetPostId is required for post reports');
      const author = posts.authorOf(targetPostId);
      if (!author) throw new Refusal(404, ['This post is not there any more', '这条帖子已不存在']);
      // Nobody is punished for what somebody else has written.
      if (author !== target?.id) throw new Refusal(400, 'This post is by somebody else');
    }
    // Asked after the other checks, so a report that was refused above doesn't reach the limit. It
    // is kept by the reporter's IM id.
    if (!mayReport(reporter.imUserId)) {
      throw new Refusal(429, ['Too many reports. Try again later.', '举报过于频繁，请稍后再试。']);
    }
    // Hiding the post and storing the report belong together: if one fails, the other must not
    // remain.
    return store.transaction(() => {
      // targetPostId is tested again because the check above narrows its type only within its own
      // block.
      if (targetType === 'post' && targetPostId) posts.hide(targetPostId, reporter);
      return ok(reports.add(reporter.imUserId, report));
    });
  });
}

const MOST_REASON = 500;
const appealForm = z.object({
  violationId: z.coerce.number().int(),
  reason: z
    .string('reason required')
    .trim()
    .min(1, 'reason required')
    .max(MOST_REASON, {
      error: `reason max ${MOST_REASON} chars`,
    }),
  evidenceImages: z.array(z.string()).max(9, 'evidence images max 9').default([]),
});
/**
 * Query values arrive as text and are turned into numbers. Values out of range are refused, not
 * cut down: limit=50 passes, limit=51 fails. Without any, the first 20 entries are asked for.
 */
const pageQuery = z.object({
  page: z.coerce.number().int().min(1).max(100_000).default(1),
  limit: z.coerce.number().int().min(1).max(50).default(20),
});

function registerAppeals(api: FastifyInstance, { gate, settings }: LocalContext, appeals: Appeals) {
  api.get('/api/ugc/appeals/eligible', (request) =>
    ok({
      items: appeals.eligible(gate.requireAccount(request), request.headers['x-app-language']),
    }),
  );
  api.get('/api/ugc/appeals', (request) => {
    const { page, limit } = pageQuery.parse(request.query);
    return ok({ items: appeals.of(gate.requireAccount(request), page, limit) });
  });
  api.get<{ Params: { id: string } }>('/api/ugc/appeals/:id', (request) => {
    const account = gate.requireAccount(request);
    const appeal = appeals.find(Number(request.params.id) || 0);
    // An appeal of somebody else gets the same answer as one that doesn't exist, so ids can't be
    // probed. The optional chaining covers the missing one.
    if (appeal?.account !== account.id) throw new Refusal(404, 'appeal not found');
    return ok(appeals.recordOf(appeal));
  });
  api.post('/api/ugc/appeals', (request) => {
    const account = gate.requireAccount(request);
    // evidenceImages is [] if none were sent, and every() is true for an empty list, so an appeal
    // without pictures passes the check below.
    const { violationId, reason, evidenceImages } = appealForm.parse(request.body);
    // A picture that lies elsewhere would tell its owner who reviews.
    if (!evidenceImages.every((url) => url.startsWith(`${settings.apiOrigin}/files/`))) {
      throw new Refusal(400, 'evidence image must be https');
    }
    return ok(appeals.add(account, violationId, reason, evidenceImages));
  });

  /** The banned account behind an appeal token, which came with the refused sign-in: there is no session. */
  const lockedOut = ({ headers }: FastifyRequest) => {
    // A missing header is turned into a string too, so accountOf gets a string in either case.
    const account = gate.appealTokens.accountOf(String(headers['x-appeal-token'] ?? ''));
    if (!account) {
      throw new Refusal(401, 'The appeal token is invalid or has expired', {
        errorCode: 'APPEAL_TOKEN_INVALID',
      });
    }
    // The status is looked at on each request: once the account is active again, a token that is
    // still valid opens nothing here.
    if (account.status === 'active') {
      throw new Refusal(409, 'This account is active', { errorCode: 'ACCOUNT_ALREADY_ACTIVE' });
    }
    return account;
  };
  api.get('/api/ugc/account-appeal', (request) => {
    const account = lockedOut(request);
    return ok({ accountStatus: account.status, items: appeals.accountItems(account) });
  });
  api.post('/api/ugc/account-appeal', (request) => {
    const account = lockedOut(request);
    // Only these two fields are used. No pictures are handed on, so there is no check of where
    // they lie.
    const { violationId, reason } = appealForm.parse(request.body);
    return ok(appeals.add(account, violationId, reason));
  });
}

/** Reports about people and posts, penalties, and appeals against them. */
export const moderation: Service = {
  migrations: [...reportMigrations, ...violationMigrations, ...appealMigrations],
  register({ api }, context) {
    const reports = createReports(context.store);
    const penalties = createPenalties(context);
    // Needs penalties, which therefore has to be created before it.
    const appeals = createAppeals(context.store, penalties);
    registerReports(api, context, reports, penalties);
    registerAppeals(api, context, appeals);
    if (context.settings.control) {
      const review = createReview(context, reports, penalties, appeals);
      registerReviewDoor(api, context, { reports, appeals, review });
    }
  },
};
