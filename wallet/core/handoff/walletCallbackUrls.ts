import { isTransactionHash } from '@/foundation/api/wallet/tokens';
import { getWebLoginBaseUrl } from '@/foundation/config/appConfig';

/** Wallet apps that open a page of ours in their own browser and come back by a link. */
export type WalletApp = 'okx' | 'tp';
/** The kind of request to a wallet app. */
export type HandoffKind = 'login' | 'connect' | 'bind' | 'sign';

export interface AddressProof {
  walletAddress: string;
  signature: string;
  message: string;
}

export type WalletAnswer =
  | {
      type: 'refused';
      /** The page's own error code, such as "cancelled". */
      code: string;
      /** The wallet can't tell whether it has sent the payment. */
      isUnknown: boolean;
      walletAddress?: string;
      expectedAddress?: string;
    }
  | { type: 'connected'; walletAddress: string }
  | ({ type: 'proved' } & AddressProof)
  | { type: 'signed'; signedTx?: string; txHash?: string };

export interface WalletBridgeCallback {
  app: WalletApp;
  kind: HandoffKind;
  /** The state of the hand-off that the link answers. */
  state: string;
  answer: WalletAnswer;
}

type Fields = ReadonlyMap<string, string>;

/** Unlike a form's query, "+" stays "+" here: signed texts travel in base64. */
function readFields(query: string): Fields | undefined {
  const fields = new Map<string, string>();
  try {
    for (const piece of query.split('&')) {
      const [key = '', ...value] = piece.split('=');
      if (key) fields.set(decodeURIComponent(key), decodeURIComponent(value.join('=')));
    }
    return fields;
  } catch {
    return undefined;
  }
}

function splitLink(url: string) {
  // Some wallets send the link inside another one.
  const at = Math.max(0, url.search(/vorna:\/\/(okx|wallet|auth)\b/i));
  const match = /^([a-z][a-z0-9+.-]*):\/\/([^/?#]*)\/*([^?#]*)(?:\?([^#]*))?/i.exec(
    url.slice(at).trim(),
  );
  const [, scheme = '', host = '', path = '', query = ''] = match ?? [];
  const [isOwn, place] = [scheme.toLowerCase() === 'vorna', host.toLowerCase()];
  return { isOwn, isWeb: /^https?$/i.test(scheme), host: place, path: path.toLowerCase(), query };
}

const KINDS = {
  okx: ['login', 'connect', 'bind', 'sign'],
  wallet: ['login', 'bind', 'sign'],
} as const;
const PROOF_FIELDS = /(^|&)(walletAddress|address|signature|message|messageB64)=/i;

/** The wallet app and the kind of hand-off that a callback link belongs to; undefined for every other link. */
function callbackKindOf(
  url: string,
): { app: WalletApp; kind: HandoffKind; query: string } | undefined {
  const { isOwn, isWeb, host, path, query } = splitLink(url);
  if (isOwn && (host === 'okx' || host === 'wallet')) {
    const kind = KINDS[host].find((one) => one === path);
    return kind && { app: host === 'okx' ? 'okx' : 'tp', kind, query };
  }
  const isLogin = isOwn
    ? host === 'auth' && PROOF_FIELDS.test(query)
    : isWeb &&
      path === 'okx/login/callback' &&
      URL.canParse(getWebLoginBaseUrl()) &&
      new URL(getWebLoginBaseUrl()).host === host;
  return isLogin ? { app: 'okx', kind: 'login', query } : undefined;
}

function decodeText(base64: string): string | undefined {
  try {
    const binary = atob(base64.replaceAll('-', '+').replaceAll('_', '/'));
    const bytes = Uint8Array.from(binary, (letter) => letter.charCodeAt(0));
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes) || undefined;
  } catch {
    return undefined;
  }
}

function parseWalletAnswer(app: WalletApp, kind: HandoffKind, fields: Fields): WalletAnswer {
  const first = (...names: string[]) =>
    names.map((name) => fields.get(name)?.trim()).find(Boolean) ?? '';
  const refused = (code: string, isUnknown = code === 'unknown'): WalletAnswer => ({
    type: 'refused',
    code,
    isUnknown: isUnknown || (code === 'sign_failed' && fields.get('unknown') === '1'),
    walletAddress: first('walletAddress', 'address') || undefined,
    expectedAddress: first('expectedAddress', 'fromAddress') || undefined,
  });
  const error = first('error', 'err');
  if (error) return refused(error);

  const walletAddress = first('walletAddress', 'address');
  if (kind === 'connect') {
    return walletAddress ? { type: 'connected', walletAddress } : refused('invalid_callback');
  }
  if (kind === 'sign') {
    const signedTx =
      decodeText(first('signedTxB64')) ?? (first('signedTx', 'signedTransaction') || undefined);
    // OKX may add a hash to a payment that it has only signed.
    const isSentByUs = app === 'okx' && signedTx !== undefined;
    const named = isSentByUs ? '' : first('txHash', 'transactionHash');
    const txHash = isTransactionHash(named) ? named : undefined;
    if (signedTx || txHash) return { type: 'signed', signedTx, txHash };
    // A return with neither a signature nor a failure: the wallet may have paid.
    return refused('invalid_callback', true);
  }
  const signature = first('signature');
  // Signed letter for letter: nothing may be cut off here.
  const message = decodeText(first('messageB64')) ?? fields.get('message');
  return walletAddress && signature && message
    ? { type: 'proved', walletAddress, signature, message }
    : refused('invalid_callback');
}

/** Which attempt of OKX's connect pages a link comes back from; undefined for every other link. */
export function sdkReturnOf(url: string): { attempt: string; stage?: string } | undefined {
  const { isOwn, host, path, query } = splitLink(url);
  if (!isOwn || host !== 'okx' || path !== 'sdk-return') return undefined;
  const fields = readFields(query);
  const [attempt, stage] = ['attempt', 'stage'].map((name) => fields?.get(name)?.trim());
  return attempt ? { attempt, ...(stage && { stage }) } : undefined;
}

/** Reads the link by which a wallet app comes back; undefined for every other link. */
export function parseWalletCallbackUrl(url: string): WalletBridgeCallback | undefined {
  const found = callbackKindOf(url);
  const fields = found && readFields(found.query);
  if (!found || !fields) return undefined;
  const { app, kind } = found;
  return {
    app,
    kind,
    state: fields.get('state')?.trim() ?? '',
    answer: parseWalletAnswer(app, kind, fields),
  };
}
