/*
 * Describes the cards that can be sent on request and fills in what the caller leaves out, so that
 * a short body becomes a complete card. The control routes make one route for each key of
 * systemCards, parse the body with its form and send the result.
 */
import { randomBytes } from 'node:crypto';
import { z } from 'zod';

/**
 * Takes numbers too, but the card holds text: 12 becomes "12".
 */
const text = z.union([z.string(), z.number()]).transform(String);
/**
 * Two digits for each byte: 20 bytes give 42 characters with the 0x, 32 bytes give 66.
 */
const hex = (bytes: number) => `0x${randomBytes(bytes).toString('hex')}`;
const now = () => new Date().toISOString();

/**
 * The defaults for address, hash and time are functions, so each card gets fresh ones. Unknown
 * keys are dropped before the transform, so a businessID in the body can't replace this one.
 */
const payment = z
  .object({
    amount: text,
    symbol: z.string().default('USDT'),
    chainId: text.default('1'),
    chainName: z.string().default('Ethereum'),
    fromAddress: z.string().default(() => hex(20)),
    txHash: z.string().default(() => hex(32)),
    txTime: z.string().default(now),
    explorerUrl: z.string().optional(),
  })
  .transform((card) => ({ businessID: 'vorna_wallet_receive', ...card }));

const about = {
  reason: z.enum(['spam', 'harassment', 'hate_speech', 'sexual_content', 'scam', 'other']),
  penaltyAction: z.enum(['warn', 'hide_content', 'mute_3d', 'mute_7d', 'ban_30d', 'ban_permanent']),
};
/**
 * The kind picks the form and has no default: a body without it is refused.
 */
const moderation = z
  .discriminatedUnion('kind', [
    z.object({
      kind: z.literal('report_outcome'),
      outcome: z.enum(['actioned', 'dismissed']),
      reportId: text.default('1'),
      reason: about.reason.default('spam'),
      targetUserId: z.number().optional(),
      targetNickname: z.string().optional(),
    }),
    z.object({
      kind: z.literal('report_target'),
      reportId: text.default('1'),
      reason: about.reason.default('spam'),
      penaltyAction: about.penaltyAction.default('warn'),
      adminNote: z.string().optional(),
      targetPostId: text.optional(),
      violationId: text.optional(),
      canAppeal: z.boolean().default(false),
      appealDeadlineAt: z.string().optional(),
    }),
    z.object({
      kind: z.literal('appeal_result'),
      decision: z.enum(['approved', 'rejected']),
      appealId: text.default('1'),
      violationId: text.default('1'),
      reviewerNote: z.string().optional(),
      penaltyAction: about.penaltyAction.default('warn'),
    }),
  ])
  .transform((card) => ({ businessID: 'vorna_moderation_notice', version: 1, ...card }));

/**
 * Here even the kind may be missing; it is then a lottery win.
 */
const reward = z
  .object({
    kind: z.enum(['lottery_win', 'daily_reminder']).default('lottery_win'),
    points: z.number().optional(),
    postId: text.optional(),
  })
  .transform((card) => ({ businessID: 'vorna_ix_notice', version: 1, ...card }));

/** The cards that Vorna sends to people, by their names in `/control/notices/<name>`. */
export const systemCards = { payment, moderation, reward };
