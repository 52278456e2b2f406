/*
 * Issues and verifies signed credentials that expire, without storing any of them. The signature
 * is an HMAC over app id, user id and expiry, under a secret kept in the data folder.
 */
import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto';
import { keptSecret } from '@/local/store/secretFile';
import { refuse } from './imError';

const LIFETIME_S = 180 * 24 * 3600;

export interface ImCredentials {
  sdkAppId: number;
  userId: string;
  userSig: string;
}

/** Signs the credentials with which a person reaches the chat service. */
export function createSigner(dataFolder: string, sdkAppId: number) {
  const secret = keptSecret(dataFolder, 'chat-secret', () => randomBytes(32).toString('hex'));
  const sign = (userId: string, expires: string) =>
    createHmac('sha256', secret).update(`${sdkAppId}:${userId}:${expires}`).digest('base64url');

  return {
    issue(userId: string, lifetimeS = LIFETIME_S): ImCredentials {
      // In whole seconds: issued at 1000000 for 3600, the text starts with "1003600.", and verify
      // returns 1003600000.
      const expires = String(Math.floor(Date.now() / 1000) + lifetimeS);
      return { sdkAppId, userId, userSig: `${expires}.${sign(userId, expires)}` };
    },
    /** Gives the time in ms at which the credentials end. */
    verify({ sdkAppId: appId, userId, userSig }: ImCredentials): number {
      // A missing part becomes an empty string, so malformed text ends in the ordinary refusal.
      const [expires = '', signature = ''] = userSig.split('.');
      const expected = Buffer.from(sign(userId, expires));
      const given = Buffer.from(signature);
      // Lengths are compared first because timingSafeEqual throws when they differ.
      const isGenuine = given.length === expected.length && timingSafeEqual(given, expected);
      if (appId !== sdkAppId || !isGenuine)
        refuse('badSignature', 'These credentials are not valid');
      const endsAt = Number(expires) * 1000;
      if (endsAt <= Date.now()) refuse('expiredSignature', 'These credentials have expired');
      return endsAt;
    },
  };
}
export type Signer = ReturnType<typeof createSigner>;
