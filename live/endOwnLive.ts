import { endLiveKitLive } from '@/foundation/api/live/sessions';
import { createAccountStore } from '@/foundation/session/perAccount';

/** The lives that the user has ended on this phone: a list that was requested before may still have them. */
export const livesEndedHere = createAccountStore<readonly string[]>([]);

/** Takes the access token with which the live was begun where the host may have signed out by then. */
export async function endOwnLive(sessionId: string, token?: string): Promise<void> {
  livesEndedHere.set((ended) => [...ended, sessionId]);
  try {
    await endLiveKitLive(sessionId, token);
  } catch (error) {
    livesEndedHere.set((ended) => ended.filter((one) => one !== sessionId));
    throw error;
  }
}
