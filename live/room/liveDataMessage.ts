/*
 * Turns chat lines and likes into JSON bytes and back, and repairs or drops what arrives
 * malformed.
 */
import * as z from 'zod/mini';
import { readAs } from '@/foundation/schemas/schemas';

export const MAX_CHAT_LENGTH = 50;
const MOST_LIKES = 100;

/** The messages that people in a live send each other. */
export type LiveDataMessage =
  { t: 'chat'; id: string; text: string; from: string; nick: string } | { t: 'like'; n: number };

/**
 * Numbers and booleans become text, so an id of 7 reads as "7"; null or an object becomes empty
 * text instead of failing the whole message.
 */
const loose = z.catch(
  z.pipe(
    z.union([z.string(), z.number(), z.boolean()]),
    z.transform((value) => String(value)),
  ),
  '',
);
const packet = z.discriminatedUnion('t', [
  z.object({ t: z.literal('chat'), id: loose, text: loose, from: loose, nick: loose }),
  z.object({ t: z.literal('like'), n: z.catch(z.coerce.number(), 1) }),
]);

export const encodeMessage = (message: LiveDataMessage): Uint8Array<ArrayBuffer> =>
  new TextEncoder().encode(JSON.stringify(message));

/** Null for invalid messages. */
export function decodeMessage(bytes: Uint8Array): LiveDataMessage | null {
  let sent: unknown;
  try {
    sent = JSON.parse(new TextDecoder().decode(bytes));
  } catch {
    return null;
  }
  const message = readAs(packet, sent);
  if (!message) return null;
  if (message.t === 'like') {
    const isCount = Number.isFinite(message.n) && message.n > 0;
    // Keeps one message's likes between 1 and 100: 2.6 counts as 3, 0.2 rounds to 0 but is raised
    // to 1, 250 is cut to 100, and -4 counts as 1.
    return { t: 'like', n: isCount ? Math.min(MOST_LIKES, Math.max(1, Math.round(message.n))) : 1 };
  }
  const text = message.text.trim();
  return text ? { ...message, text } : null;
}
