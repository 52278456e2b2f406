import * as z from 'zod/mini';
import { count, maybeNumber, type Schema, text } from '@/foundation/schemas/schemas';

/** The reward of a post, a like, a comment, a repost or a follow. */
export interface SocialTaskReward {
  /** "post", "like", …; "follow_designated" for the accounts that pay once. */
  taskCode: string;
  /** "credited", "review" or "lost"; others may come. */
  status: string;
  points: number;
  /** Only posts draw lots. */
  won?: boolean;
  todayCount: number;
  /** Null where nothing limits it. */
  dailyLimit: number | null;
}

export const socialTaskReward: Schema<SocialTaskReward> = z.object({
  taskCode: text,
  status: text,
  points: count,
  won: z.catch(z.optional(z.boolean()), undefined),
  todayCount: count,
  dailyLimit: maybeNumber,
});
