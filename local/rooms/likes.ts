import { z } from 'zod';

const like = z.object({ t: z.literal('like'), n: z.number().int().min(1).max(100) });

/** The number of likes in a data message; 0 for all other messages. */
export function likesIn(bytes: Uint8Array): number {
  try {
    return like.safeParse(JSON.parse(new TextDecoder().decode(bytes))).data?.n ?? 0;
  } catch {
    return 0;
  }
}
