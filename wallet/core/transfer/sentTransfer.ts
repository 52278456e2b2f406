import * as z from 'zod/mini';
import { count, id, type Schema, maybeId } from '@/foundation/schemas/schemas';

/** A payment that is made, with all that its service and receiver are told. */
export const sentTransfer = z.object({
  /** The payer. */
  userId: id,
  from: id,
  chainId: id,
  txHash: id,
  /** The earlier hash, by which service and receiver know the payment: its wallet has sent it anew. */
  replaces: maybeId,
  toAddress: id,
  amount: id,
  symbol: id,
  /** Left out for the chain's own coin. */
  tokenAddress: maybeId,
  /** The chat partner who gets a card about it; left out when there is none. */
  peerUserId: maybeId,
  /** 0 where an earlier version has not noted it. */
  sentAt: count,
}) satisfies Schema<unknown>;

export type SentTransfer = z.infer<typeof sentTransfer>;
