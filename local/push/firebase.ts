/*
 * Sends data messages to phones through Firebase. createFirebase reads the service account once,
 * when it is called, and returns a function that keeps the account and the current access token to
 * itself. Each send first gets a token from authorize, which reuses the kept one until endsAt and
 * otherwise trades a signed JWT for a new one.
 */
import { readFileSync } from 'node:fs';
import { importPKCS8, SignJWT } from 'jose';
import { z } from 'zod';
import { SettingError } from '@/local/settings';

const account = z.object({
  project_id: z.string(),
  client_email: z.string(),
  private_key: z.string(),
  token_uri: z.url(),
});
const tokenAnswer = z.object({ access_token: z.string(), expires_in: z.number() });

const SCOPE = 'https://www.googleapis.com/auth/firebase.messaging';
/** Access tokens are replaced a little early, so that none expires on its way. */
const EARLY_S = 60;

export type SendPush = (token: string, data: Record<string, string>) => Promise<'sent' | 'gone'>;

/** Sends to phones by Firebase's HTTP interface, in the name of a service account. */
export function createFirebase(file: string): SendPush {
  const read = () => account.parse(JSON.parse(readFileSync(file, 'utf8')));
  let own: z.infer<typeof account>;
  // A missing file, broken JSON and a missing field all end in the same SettingError, at creation
  // and not at the first message.
  try {
    own = read();
  } catch {
    throw new SettingError(`VORNA_FIREBASE_ACCOUNT must name a service account's file: ${file}`);
  }
  const { project_id: project, client_email: email, private_key: key, token_uri: tokenUrl } = own;

  // With endsAt at 0, the first send has to fetch a token.
  let current = { token: '', endsAt: 0 };
  const authorize = async () => {
    if (Date.now() < current.endsAt) return current.token;
    // The audience has to be the address the assertion is posted to, and the key must be in PKCS#8
    // form for importPKCS8.
    const assertion = await new SignJWT({ scope: SCOPE })
      .setProtectedHeader({ alg: 'RS256' })
      .setIssuer(email)
      .setAudience(tokenUrl)
      .setIssuedAt()
      .setExpirationTime('1h')
      .sign(await importPKCS8(key, 'RS256'));
    const grant_type = 'urn:ietf:params:oauth:grant-type:jwt-bearer';
    const body = new URLSearchParams({ grant_type, assertion });
    const answer = await fetch(tokenUrl, { method: 'POST', body });
    if (!answer.ok) throw new Error(`Firebase refuses the service account: ${answer.status}`);
    const { access_token: token, expires_in: life } = tokenAnswer.parse(await answer.json());
    // A life of 3600 seconds keeps the token for 3540. With a life of 60 or less, the next send
    // asks for a new one.
    current = { token, endsAt: Date.now() + (life - EARLY_S) * 1000 };
    return token;
  };

  return async (token, data) => {
    const answer = await fetch(
      `https://fcm.googleapis.com/v1/projects/${encodeURIComponent(project)}/messages:send`,
      {
        method: 'POST',
        headers: {
          Authorization: `Bearer ${await authorize()}`,
          'Content-Type': 'application/json',
        },
        body: JSON.stringify({ message: { token, data, android: { priority: 'HIGH' } } }),
      },
    );
    // The app was removed from that phone, or its address has changed.
    if (answer.status === 404) return 'gone';
    // Other failures reject instead of returning 'gone', so notifyAway logs them and keeps the
    // phone's token.
    if (!answer.ok) throw new Error(`Firebase refuses a message: ${answer.status}`);
    return 'sent';
  };
}
