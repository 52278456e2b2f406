import { serialQueue } from '@/foundation/flow/serialQueue';
import { withTimeout } from '@/foundation/flow/withTimeout';
import type { AuthUser, ImCredentials } from '@/foundation/session/session.types';

/** A service that a signed-in user needs later: live rooms, calls. */
type SecondaryLogin = (
  im: ImCredentials,
  user: Pick<AuthUser, 'name' | 'profileImage'>,
) => Promise<void>;

const logins = new Map<'Live SDK' | 'CallKit', SecondaryLogin>();
const LONGEST_LOGIN_MS = 30_000;
const enqueue = serialQueue();

export function registerSecondaryLogin(name: 'Live SDK' | 'CallKit', login: SecondaryLogin): void {
  logins.set(name, login);
}

/** Signs in to the others, both at once, after whatever an earlier sign-in has begun has ended. */
export function launchSecondarySdkBootstrap(
  im: ImCredentials,
  user: Pick<AuthUser, 'name' | 'profileImage'>,
  tag: string,
): Promise<void> {
  return enqueue(async () => {
    const attempts = [...logins].map(async ([name, login]) => {
      try {
        // One that never answers must not keep every later sign-in waiting.
        await withTimeout(login(im, user), LONGEST_LOGIN_MS);
      } catch (error) {
        console.warn(`[Startup] ${tag} ${name} initialization failed`, error);
      }
    });
    await Promise.all(attempts);
  });
}
