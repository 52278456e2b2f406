import { endLiveKitLive } from '@/foundation/api/live/sessions';
import { delay } from '@/foundation/flow/withTimeout';
import { createAccountStore } from '@/foundation/session/perAccount';

/** The lives that the user has ended on this phone: a list that was requested before may still have them. */
export const livesEndedHere = createAccountStore<readonly string[]>([]);

const AGAIN_MS = 3000;

/**
 * Takes the access token with which the live was begun where the host may have signed out by then. More `tries` are for a
 * host who has gone already: the viewers wait for them until the service knows.
 */
export async function endOwnLive(sessionId: string, token?: string, tries = 1): Promise<void> {
  livesEndedHere.set((ended) => [...ended, sessionId]);
  try {
    await endLiveKitLive(sessionId, token);
  } catch (error) {
    if (tries > 1) {
      await delay(AGAIN_MS);
      return endOwnLive(sessionId, token, tries - 1);
    }
    livesEndedHere.set((ended) => ended.filter((one) => one !== sessionId));
    throw error;
  }
}
