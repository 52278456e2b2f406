import * as z from 'zod/mini';
import { count, id, type Schema, maybeId } from '@/foundation/schemas/schemas';

/** A payment that is made, with all that others are to hear of it. */
export const sentTransfer = z.object({
  /** Who has paid. */
  userId: id,
  from: id,
  chainId: id,
  txHash: id,
  /** Under which everybody has heard of it before: its wallet has sent it anew. */
  replaces: maybeId,
  toAddress: id,
  amount: id,
  symbol: id,
  /** Left out for the chain's own coin. */
  tokenAddress: maybeId,
  /** Who is told in the chat; left out when nobody is. */
  peerUserId: maybeId,
  /** 0 where an earlier version has not noted it. */
  sentAt: count,
}) satisfies Schema<unknown>;

export type SentTransfer = z.infer<typeof sentTransfer>;
