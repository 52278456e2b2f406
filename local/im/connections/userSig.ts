/*
 * Issues and checks signed login credentials without storing a session for them. The signed text
 * joins the app id, the user id and the terms, which hold the expiry in seconds and the user's
 * value of `endings`, so changing one of them breaks the signature. `verify` rebuilds the same
 * text with the same secret and so depends on the form that `sign` gives it.
 */
import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto';
import { loadOrCreateSecret } from '@/local/store/secretFile';
import type { Devices } from './devices';
import { refuse } from '@/local/im/imError';

const LIFETIME_S = 30 * 24 * 3600;

export interface ImCredentials {
  sdkAppId: number;
  userId: string;
  userSig: string;
}

/** Signs the credentials with which a person reaches the chat service. */
export function createSigner(
  dataFolder: string,
  sdkAppId: number,
  { endings }: Pick<Devices, 'endings'>,
) {
  const secret = loadOrCreateSecret(dataFolder, 'chat-secret', () =>
    randomBytes(32).toString('hex'),
  );
  const sign = (userId: string, terms: string) =>
    createHmac('sha256', secret).update(`${sdkAppId}:${userId}:${terms}`).digest('base64url');

  return {
    issue(userId: string, lifetimeS = LIFETIME_S): ImCredentials {
      // With 1000 as the present second, a lifetime of 60 and `endings` at 2, the terms read
      // "1060-2".
      const terms = `${Math.floor(Date.now() / 1000) + lifetimeS}-${endings(userId)}`;
      return { sdkAppId, userId, userSig: `${terms}.${sign(userId, terms)}` };
    },
    /** Gives the time in ms at which the credentials end; `isOver`: their session has ended before. */
    verify({ sdkAppId: appId, userId, userSig }: ImCredentials) {
      const [terms = '', signature = ''] = userSig.split('.');
      const expected = Buffer.from(sign(userId, terms));
      const given = Buffer.from(signature);
      // timingSafeEqual throws on buffers of unequal length, so the lengths are compared first.
      const isGenuine = given.length === expected.length && timingSafeEqual(given, expected);
      if (appId !== sdkAppId || !isGenuine)
        refuse('badSignature', 'These credentials are not valid');
      const [expires, ending = 0] = terms.split('-').map(Number);
      const endsAt = Number(expires) * 1000;
      if (endsAt <= Date.now()) refuse('expiredSignature', 'These credentials have expired');
      // A rise of `endings` since the issuing marks the session as over, say 2 signed and 3 now.
      return { endsAt, isOver: ending < endings(userId) };
    },
  };
}
export type Signer = ReturnType<typeof createSigner>;
