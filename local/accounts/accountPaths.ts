import type { FastifyInstance, FastifyRequest } from 'fastify';
import { z } from 'zod';
import { ok, Refusal } from '@/local/api/answers';
import { personName } from './personNames';
import { isWholePicture, pointsOf } from '@/local/files/pictures';
import type { LocalContext } from '@/local/service';
import { DELETED_ACCOUNT, MOST_POINTS } from '@/platform/im/constants';
import { VORNA_ID, type Account } from './accounts';

const DAYS_BETWEEN_ID_CHANGES = 30;
const LARGEST_PICTURE = 20 * 1024 * 1024;
const IMAGES = ['image/jpeg', 'image/png', 'image/webp', 'image/gif'];

const profileForm = z.object({
  name: personName.optional(),
  description: z.string().max(500).nullish(),
  gender: z.enum(['male', 'female', '']).nullish(),
  region: z.string().max(200).nullish(),
});

const searchQuery = z.object({ keyword: z.string().trim().default('') });
const vornaIdQuery = z.object({ vornaId: z.string().trim().default('') });

/** A path under both prefixes: older builds ask under the one, newer ones under the other. */
const both = (path: string) => [`/user-api${path}`, `/api${path}`];

export function registerAccountPaths(server: FastifyInstance, context: LocalContext) {
  const { accounts, files, gate, im, store } = context;

  for (const path of both('/auth/me')) {
    server.get(path, (request) => ok(gate.userRecord(gate.requireAccount(request))));
  }
  for (const path of both('/auth/user/:id')) {
    server.get<{ Params: { id: string } }>(path, (request) => {
      // Account numbers are consecutive: without a sign-in, anybody could count through all people.
      if (/^\d+$/.test(request.params.id)) gate.requireAccount(request);
      const account = accounts.byAnyId(request.params.id);
      if (!account || account.status === 'deleted')
        throw new Refusal(404, 'There is no such person');
      if (!request.headers.authorization) return ok(gate.publicRecord(account));
      // Wallet addresses are given to signed-in callers only.
      gate.requireAccount(request);
      const wallets = gate.wallets.of(account);
      const walletAddress = wallets.find((wallet) => wallet.isPrimary)?.walletAddress ?? null;
      return ok({ ...gate.publicRecord(account), walletAddress, wallets });
    });
  }

  server.get('/user-api/auth/search', (request) => {
    const { keyword } = searchQuery.parse(request.query);
    if (/^\d+$/.test(keyword)) gate.requireAccount(request);
    const account =
      accounts.byVornaId(keyword) ?? accounts.byAnyId(keyword) ?? accounts.byEmail(keyword);
    const isFound = keyword !== '' && account?.status === 'active';
    return ok(isFound ? { found: true, user: gate.publicRecord(account) } : { found: false });
  });

  const checkVornaId = (request: FastifyRequest) => {
    const wanted = vornaIdQuery.parse(request.query).vornaId.toLowerCase();
    const refuse = ([english, chinese]: readonly [string, string], details?: object) => {
      const reason = request.headers['x-app-language'] === 'zh' ? chinese : english;
      return ok({ available: false, reason, ...details });
    };
    if (!VORNA_ID.test(wanted)) return refuse(['This is no valid Vorna ID', 'Vorna ID 格式不正确']);
    if (!accounts.isTaken(wanted)) return ok({ available: true });
    const owner = accounts.byVornaId(wanted);
    return owner
      ? refuse(['ID is already taken', 'ID 已被占用，请更换'], { imUserId: owner.imUserId })
      : refuse(['This ID is reserved for Vorna', '该 ID 为 Vorna 保留，无法使用']);
  };
  server.get('/api/user/vorna-id/check', checkVornaId);
  server.get('/user-api/auth/vorna-id/check', checkVornaId);

  const vornaIdOf = ({ vornaId, vornaIdChanges, vornaIdChangeableAt }: Account) =>
    ok({ vornaId, modifyCount: vornaIdChanges, nextModifyAvailableAt: vornaIdChangeableAt });
  server.patch('/api/user/vorna-id', (request) => {
    const account = gate.requireAccount(request);
    const { vornaId } = z.object({ vornaId: z.string() }).parse(request.body);
    const wanted = vornaId.trim().toLowerCase();
    if (!VORNA_ID.test(wanted)) throw new Refusal(400, 'This is no valid Vorna ID');
    // The same ID again, as after a lost answer, doesn't count as a change.
    if (account.vornaId === wanted) return vornaIdOf(account);
    if (accounts.isTaken(wanted)) throw new Refusal(409, 'This Vorna ID is taken');
    const { vornaIdChangeableAt: from } = account;
    if (from && Date.parse(from) > Date.now()) {
      throw new Refusal(403, 'Your Vorna ID can not be changed yet');
    }
    const isFirst = !account.vornaId;
    const next = new Date(Date.now() + DAYS_BETWEEN_ID_CHANGES * 24 * 3600 * 1000).toISOString();
    const changed = accounts.update(account.id, {
      vornaId: wanted,
      vornaIdChanges: account.vornaIdChanges + (isFirst ? 0 : 1),
      ...(!isFirst && { vornaIdChangeableAt: next }),
    });
    return vornaIdOf(changed);
  });

  server.put('/api/user/profile', (request) => {
    const account = gate.requireAccount(request);
    const changes = profileForm.parse(request.body);
    im.people.limitProfileChanges(account.imUserId);
    if (changes.name !== undefined && changes.name !== account.name) {
      im.people.requireUnmuted(account.imUserId);
    }
    return ok(gate.userRecord(accounts.update(account.id, changes)));
  });

  server.post('/api/user/account/delete', (request) => {
    const account = gate.requireAccount(request);
    z.object({ confirm: z.literal(true) }).parse(request.body);
    forget(account);
    return ok({ deleted: true });
  });
  const forgetFiles = (owner: string) =>
    void files.forget(owner).catch((error: unknown) => console.error('[files]', error));
  /** Deletes an account with its sessions, wallets and files; its messages stay in the chats of others. */
  const forget = (account: Account) => {
    // In one transaction: a half-deleted account couldn't sign in to finish it, and its groups would have no owner.
    store.transaction(() => {
      accounts.update(account.id, {
        status: 'deleted',
        name: DELETED_ACCOUNT,
        email: null,
        vornaId: null,
        profileImage: null,
        description: null,
        gender: null,
        region: null,
      });
      gate.sessions.forget(account);
      gate.wallets.release(account);
      im.kick(account.imUserId, 'REST_API_Kick');
    });
    forgetFiles(account.imUserId);
  };
  // Finishes the deletion of files that was interrupted when the services stopped.
  const left = store.all<{ owner: string }>(
    `SELECT DISTINCT owner FROM files JOIN accounts ON imUserId = owner WHERE status = 'deleted'`,
  );
  for (const { owner } of left) forgetFiles(owner);

  const keepImage = async (
    request: FastifyRequest,
    { imUserId: owner }: Account,
    mostPoints = Number.MAX_SAFE_INTEGER,
  ) => {
    const part = await request.file({ limits: { fileSize: LARGEST_PICTURE + 1 } });
    if (!part || !IMAGES.includes(part.mimetype)) throw new Refusal(400, 'This is no picture');
    const check = (bytes: Buffer) => {
      if (!isWholePicture(bytes)) throw new Refusal(400, 'This picture is damaged');
      if (pointsOf(bytes) > mostPoints) {
        throw new Refusal(413, [
          'This picture is too large. Choose a smaller one.',
          '图片尺寸过大，请换一张较小的图片',
        ]);
      }
    };
    return files.keep(part.file, part.mimetype, { owner, limit: LARGEST_PICTURE, check });
  };
  server.post('/api/user/avatar', async (request) => {
    const account = gate.requireAccount(request);
    im.people.limitProfileChanges(account.imUserId);
    const { url } = await keepImage(request, account, MOST_POINTS);
    accounts.update(account.id, { profileImage: url });
    return ok({ profileImage: url });
  });
  server.post('/api/user/upload-image', async (request) => {
    return ok(await keepImage(request, gate.requireAccount(request)));
  });
}
