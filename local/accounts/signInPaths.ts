import type { FastifyInstance, FastifyRequest } from 'fastify';
import { z } from 'zod';
import { Refusal } from '@/local/api/answers';
import { isFromHere, onlyFromHere } from '@/local/api/fromHere';
import { createRateLimit } from '@/local/api/rateLimit';
import { KNOWN_PASSWORD, seededPeople } from '@/local/seed/people';
import type { LocalContext } from '@/local/service';
import type { Account } from './accounts';
import { deviceOf } from './devices';
import { personName } from './personNames';
import { hashPassword, tooManyTries } from './passwords';

const email = z.email('no_email').max(200);
const password = z.string().min(8, 'Use at least 8 characters').max(200);
const signInForm = z.object({ email: z.string().max(200), password: z.string().max(200) });
const signUpForm = z.object({
  email,
  password,
  name: personName,
});
const chainType = z
  .enum(['evm', 'solana'], 'Wallets of this chain can’t be used here')
  .default('evm');
const nonceForm = z.object({
  walletAddress: z.string(),
  chainType,
  purpose: z.enum(['login', 'bind']).default('login'),
});
const signedForm = z.object({
  walletAddress: z.string(),
  signature: z.string().max(1000),
  message: z.string().max(2000),
  chainType,
  bindSource: z.string().max(40).optional(),
});

/** Bytes of a new account with its index entries. */
const ACCOUNT_SIZE = 2000;

const TAKEN = [
  'You have bound another wallet, or this one belongs to another account',
  '你已绑定其他钱包，或该钱包已绑定其他账号',
] as const;

const callerOf = (request: FastifyRequest) => ({ address: request.ip, device: deviceOf(request) });

const isSeeded = (account: Account) => seededPeople.some(({ email: own }) => own === account.email);

export function registerSignInPaths(server: FastifyInstance, context: LocalContext) {
  const { accounts, settings, gate, store } = context;
  const { arrivals, sessions, wallets } = gate;
  const mayTry = createRateLimit(10, 60_000);
  /** Tries for one e-mail address from all unknown devices together. */
  const mayBeTried = createRateLimit(60, 60_000);

  /** Counts new accounts against the disk quota of their address, so that nobody fills the disk with them. */
  const takeRoom = ({ ip }: FastifyRequest) =>
    store.diskQuota.take(`newcomers from ${ip}`, ACCOUNT_SIZE);

  /** Everybody can read the password of the people who live here: it opens them only where one tap does, too. */
  const isKnownToAll = (account: Account, word: string, request: FastifyRequest) =>
    word === KNOWN_PASSWORD && isSeeded(account) && !(settings.control && isFromHere(request));

  server.post('/user-api/auth/email/login', async (request) => {
    const form = signInForm.parse(request.body);
    const account = accounts.byEmail(form.email);
    const device = deviceOf(request);
    // Others who guess must not lock the owner out: a device that has been in before has its own tries.
    const isKnown = sessions.isKnownDevice(account, device);
    const email = form.email.trim().toLowerCase();
    const isAllowed = isKnown
      ? mayTry(`${email} ${device}`)
      : mayTry(`${email} ${request.ip}`) && mayBeTried(email);
    if (!isAllowed) throw tooManyTries();
    const isRight = await sessions.isPassword(account, form.password, callerOf(request));
    if (!account || !isRight || isKnownToAll(account, form.password, request)) {
      throw new Refusal(400, 'wrong_password');
    }
    if (device) sessions.rememberDevice(account, device);
    return gate.signIn(account);
  });

  server.post('/user-api/auth/email/register', async (request) => {
    const form = signUpForm.parse(request.body);
    const hash = await hashPassword(form.password, { ...callerOf(request), errand: 'signUp' });
    // After the password's turn: refused tries would use up what others of the same network may take.
    takeRoom(request);
    const account = store.transaction(() => {
      if (accounts.byEmail(form.email)) throw new Refusal(409, 'email_taken');
      const created = accounts.create({
        name: form.name,
        email: form.email,
        vornaId: accounts.freeVornaId(form.name),
      });
      sessions.setPassword(created, hash);
      const device = deviceOf(request);
      if (device) sessions.rememberDevice(created, device);
      arrivals.note(created, request);
      return created;
    });
    return gate.signIn(account, true);
  });

  // The seeded people of this machine, one tap each; a real server has no such door.
  if (settings.control) {
    server.get('/user-api/auth/local-people', { onRequest: onlyFromHere }, () =>
      seededPeople.flatMap(({ email: address, isOffered }) => {
        const account = isOffered ? accounts.byEmail(address) : undefined;
        if (!account) return [];
        const { imUserId, name, profileImage, description } = account;
        return [{ imUserId, name, profileImage, description }];
      }),
    );
    server.post('/user-api/auth/local-people', { onRequest: onlyFromHere }, (request) => {
      const { imUserId } = z.object({ imUserId: z.string() }).parse(request.body);
      const account = accounts.byImUserId(imUserId);
      if (!account || !isSeeded(account)) throw new Refusal(404, 'There is no such person');
      return gate.signIn(account);
    });
  }

  const notHere = (provider: string) => () => {
    throw new Refusal(501, `Signing in with ${provider} is not available on this server`);
  };
  server.post('/user-api/auth/google/login', notHere('Google'));
  server.post('/user-api/auth/apple/login', notHere('Apple'));

  server.post('/user-api/auth/wallet/nonce', (request) => {
    const { walletAddress, chainType, purpose } = nonceForm.parse(request.body);
    const isPayout = chainType === 'solana' && purpose === 'bind';
    if ((chainType !== 'evm' && !isPayout) || !wallets.isUsable(walletAddress, chainType)) {
      throw new Refusal(400, 'This is no wallet address that can be used here');
    }
    const language = request.headers['x-app-language'] === 'zh' ? 'zh' : 'en';
    return { message: wallets.nonce(walletAddress, purpose, language) };
  });

  /** The wallet of a request, once its signature proves that the caller holds the wallet's key. */
  const signedWallet = async (body: unknown, purpose: 'login' | 'bind') => {
    const form = signedForm.parse(body);
    const { walletAddress, message, signature, bindSource = 'okx', chainType: chain } = form;
    const isSigned =
      wallets.isUsable(walletAddress, chain) &&
      (await wallets.isSigned(walletAddress, purpose, message, signature, chain));
    if (isSigned) return { walletAddress, bindSource, chain };
    throw new Refusal(purpose === 'login' ? 401 : 400, 'The signature does not fit this wallet');
  };

  server.post('/user-api/auth/wallet/verify', async (request) => {
    const { walletAddress, bindSource } = await signedWallet(request.body, 'login');
    const owner = wallets.ownerOf(walletAddress);
    const known = owner === undefined ? undefined : accounts.byId(owner);
    if (known) return gate.signIn(known);
    takeRoom(request);
    const short = `${walletAddress.slice(0, 6)}…${walletAddress.slice(-4)}`;
    const account = accounts.create({ name: short, vornaId: accounts.freeVornaId('') });
    wallets.bind(account, walletAddress, bindSource);
    arrivals.note(account, request);
    return gate.signIn(account, true);
  });

  server.post('/user-api/auth/wallet/bind', async (request) => {
    const account = gate.requireAccount(request);
    const { walletAddress, bindSource, chain } = await signedWallet(request.body, 'bind');
    if (chain === 'solana') {
      if (!wallets.bindPayout(account, walletAddress, bindSource)) throw new Refusal(409, TAKEN);
      return { success: true, user: gate.userRecord(account) };
    }
    const owner = wallets.ownerOf(walletAddress);
    if (owner !== undefined && owner !== account.id) {
      throw new Refusal(409, ['This wallet belongs to another account', '该钱包已绑定其他账号']);
    }
    if (owner === undefined) wallets.bind(account, walletAddress, bindSource);
    return { success: true, user: gate.userRecord(account) };
  });

  server.patch('/user-api/auth/wallet/primary', (request) => {
    const account = gate.requireAccount(request);
    const { walletAddress } = z.object({ walletAddress: z.string() }).parse(request.body);
    const chosen = wallets.makePrimary(account, walletAddress);
    if (!chosen) throw new Refusal(404, 'This wallet is not bound to your account');
    return { success: true, wallet: { walletAddress: chosen } };
  });
}
