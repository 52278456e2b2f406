import { afterEach, describe, expect, it, vi } from 'vitest';
import { normalizeAuthUserFields } from '@/foundation/api/userRecord';
import { sessionStore, setAuth } from '@/foundation/session/sessionStore';
import {
  addressOfKey,
  serializeTransaction,
  signTransaction,
  type EvmTransaction,
  type Hex,
} from '@/platform/wallets/evm';
import { buildWalletAddressMismatchError } from '@/wallet/core/addressMismatch';
import { getActiveEvmWallet, requireActiveEvmWallet } from '@/wallet/core/activeWallet';
import { bindWalletFromProof } from '@/wallet/core/binding/bindWalletFromProof';
import { chooseWallet } from '@/wallet/core/chooseWallet';
import { isChainNotAdded, isWalletUserRejected } from '@/wallet/core/walletError';
import { chooseSigningChannel, isOkxWallet, type ChannelFacts } from './signingChannel';
import { verifySignedTransaction, buildSignTxParams } from './transactionChecks';

describe('who signs', () => {
  const nothing: ChannelFacts = {
    walletBindSource: null,
    loginMethod: 'email',
    preferences: {},
    hasImportedPrivateKey: false,
    isOkxAddress: false,
  };
  it.each<[Partial<ChannelFacts>, string]>([
    [{ walletBindSource: 'walletconnect', preferences: { bindSource: 'okx' } }, 'walletconnect'],
    [{ preferences: { bindSource: 'tokenpocket', method: 'okx' } }, 'okx'],
    [{ preferences: { bindSource: 'tokenpocket' }, hasImportedPrivateKey: true }, 'tokenpocket'],
    [{ preferences: { method: 'tokenpocket' } }, 'unknown'],
    [{ hasImportedPrivateKey: true, isOkxAddress: true }, 'web3auth'],
    [{ isOkxAddress: true }, 'okx'],
    [{ loginMethod: 'okx' }, 'okx'],
    [{ loginMethod: 'walletconnect' }, 'walletconnect'],
    [{}, 'unknown'],
  ])('%o: %s', (facts, channel) => {
    expect(chooseSigningChannel({ ...nothing, ...facts })).toBe(channel);
  });

  it('a wallet of unknown origin is remembered as OKX’s only where nothing speaks against it', () => {
    const okx = { ...nothing, loginMethod: 'walletconnect', isOkxAddress: true } as const;
    expect(isOkxWallet(okx)).toBe(true);
    expect(isOkxWallet({ ...okx, hasImportedPrivateKey: true })).toBe(false);
    expect(isOkxWallet({ ...okx, loginMethod: 'email' })).toBe(false);
  });
});

describe('what comes back signed', () => {
  const key: Hex = `0x${'11'.repeat(32)}`;
  const from = addressOfKey(key) ?? '';
  const asked: EvmTransaction = {
    chainId: 31337,
    nonce: 3n,
    gas: 21_000n,
    to: `0x${'ab'.repeat(20)}`,
    value: 5n,
    data: '0x',
    fee: { maxFeePerGas: 9n, maxPriorityFeePerGas: 1n },
  };
  const rawTx = serializeTransaction(asked);
  const signed = (change: Partial<EvmTransaction>) =>
    signTransaction(serializeTransaction({ ...asked, ...change }), key);

  it('may differ in fee and nonce, and in nothing else', () => {
    const own = signed({ nonce: 4n, fee: { gasPrice: 2n } });
    expect(verifySignedTransaction(rawTx, own, from.toLowerCase())).toBe(own);
    const changes = [
      { value: 6n },
      { chainId: 1 },
      { to: `0x${'ac'.repeat(20)}` },
      { data: '0x01' },
    ];
    for (const change of changes as Partial<EvmTransaction>[]) {
      expect(() => verifySignedTransaction(rawTx, signed(change), from)).toThrow(
        expect.objectContaining({ reason: 'changedTransaction' }),
      );
    }
    expect(() => verifySignedTransaction(rawTx, rawTx, from)).toThrow();
    expect(() => verifySignedTransaction(rawTx, signed({}), `0x${'cd'.repeat(20)}`)).toThrow(
      expect.objectContaining({ reason: 'mismatchTransfer' }),
    );
  });

  it('is asked for in the wallets’ own form', () => {
    expect(buildSignTxParams(rawTx, ` ${from} `)).toMatchObject({
      from,
      value: '0x5',
      type: '0x2',
      maxFeePerGas: '0x9',
    });
    const plain = serializeTransaction({ ...asked, value: 0n, fee: { gasPrice: 7n } });
    const request = buildSignTxParams(plain, from);
    expect(request).toMatchObject({ value: '0x0', gasPrice: '0x7' });
    expect(request).not.toHaveProperty('type');
  });
});

describe('the wallet that pays', () => {
  const evm = (walletAddress: string, isPrimary = false) =>
    ({ id: 1, chainType: 'evm', walletAddress, isPrimary, bindSource: 'okx' }) as const;
  const solana = { ...evm('So1'), chainType: 'solana' } as const;
  const user = (wallets: object[], walletAddress: string | null = null) =>
    ({ wallets, walletAddress, walletBindSource: 'okx' }) as never;

  it('is the selected one, else the primary one, and never one of another chain', () => {
    const two = user([evm('0xA'), evm('0xB', true)]);
    expect(getActiveEvmWallet(two, ' 0xa ')?.walletAddress).toBe('0xA');
    expect(getActiveEvmWallet(two, '0xC')?.walletAddress).toBe('0xB');
    expect(getActiveEvmWallet(user([], '0xD'))).toEqual({
      walletAddress: '0xD',
      bindSource: 'okx',
    });
    expect(() => requireActiveEvmWallet(user([solana], '0xD'))).toThrow(/没有可用于支付/);
    expect(() => requireActiveEvmWallet(user([]))).toThrow(/未绑定钱包地址/);
  });

  it('is named, with the other one, when the wallet app holds another', () => {
    const bound = '0x1234567890abcdef1234567890abcdef12345678';
    const { message } = buildWalletAddressMismatchError({
      bound,
      active: '0xB',
      loginMethod: 'walletconnect',
    });
    expect(message).toBe(
      '账号绑定的地址为 0x123456…345678，当前钱包为 0xB，两者不一致，无法完成转账。请在钱包里切换到绑定地址后再试。',
    );
    expect(buildWalletAddressMismatchError({ bound: ' ' }).reason).toBe('mismatch');
  });
});

describe('the wallet that its owner sees is the one that friends pay', () => {
  let paid = '0xA';
  let owner = 0;
  const record = () => {
    const wallets = ['0xA', '0xB', '0xC'].map((walletAddress, id) => {
      return { id, chainType: 'evm', walletAddress, isPrimary: walletAddress === paid };
    });
    return { id: owner, wallets };
  };
  const seen = () => sessionStore.get().auth?.selectedWalletAddress;
  type Answer = (take: () => Response) => Response | Promise<Response>;
  const changes = vi.fn<Answer>((take) => take());
  function start(selectedWalletAddress: string) {
    // Phones keep the choice of each.
    owner += 1;
    window.__VORNA_APP_CONFIG__ = { API_BASE_URL: 'https://api.test' };
    vi.stubGlobal('fetch', async (_url: string, { method, body }: RequestInit) => {
      if (method !== 'PATCH') return Response.json({ data: record() });
      const wallet: { walletAddress: string } = JSON.parse(String(body));
      return changes(() => {
        paid = wallet.walletAddress;
        return Response.json({ success: true, wallet });
      });
    });
    setAuth({
      user: normalizeAuthUserFields(record()),
      im: { sdkAppId: 1, userId: 'im7', userSig: 'sig' },
      accessToken: 'token',
      loginMethod: 'email',
      selectedWalletAddress,
    });
  }
  afterEach(() => {
    setAuth(null);
    vi.unstubAllGlobals();
    changes.mockReset().mockImplementation((take) => take());
    paid = '0xA';
  });

  const lost: Answer = (take) => {
    take();
    throw new TypeError('Failed to fetch');
  };
  it.each<[string, Answer, string]>([
    ['agrees', (take) => take(), '0xB'],
    ['agrees, and nobody hears it', lost, '0xB'],
    ['refuses', () => Response.json({ message: 'No' }, { status: 409 }), '0xA'],
  ])('when the service %s', async (_name, answer, expected) => {
    start('0xA');
    changes.mockImplementation(answer);
    await chooseWallet('0xB').catch(() => undefined);
    expect([seen(), paid]).toEqual([expected, expected]);
  });

  it.each([
    ['only this phone had chosen', '0xB', '0xA'],
    ['this phone had not chosen', '0xA', '0xB'],
  ])('when one is added again that %s', async (_name, chosenHere, paidBefore) => {
    paid = paidBefore;
    start(chosenHere);
    const proof = { walletAddress: '0xB', signature: 's', message: 'm' };
    await bindWalletFromProof(proof, 'tokenpocket');
    expect([seen(), paid]).toEqual(['0xB', '0xB']);
  });

  it('when the answer to an earlier choice comes late', async () => {
    start('0xA');
    changes.mockImplementationOnce(async (take) => {
      const answer = take();
      await new Promise((resolve) => setTimeout(resolve, 50));
      return answer;
    });
    await Promise.all([chooseWallet('0xB'), chooseWallet('0xC')]);
    expect([seen(), paid]).toEqual(['0xC', '0xC']);
  });
});

it.each([
  [{ code: '4001' }, true, false],
  [{ data: { code: 5000 } }, true, false],
  [new Error('User rejected the request'), true, false],
  [{ code: 4902, message: 'x' }, false, true],
  [new Error('UNRECOGNIZED CHAIN ID "0x1"'), false, true],
  [new Error('boom'), false, false],
])('%o: refused %s, chain missing %s', (error, isRefused, isMissing) => {
  expect([isWalletUserRejected(error), isChainNotAdded(error)]).toEqual([isRefused, isMissing]);
});
