/** What a wallet's page sends back after the user has signed, or refused to. */
export type WalletBridgeCallback =
  | { state?: string; wallet?: BrowserWallet; error: string }
  | {
      state: string;
      wallet?: BrowserWallet;
      walletAddress: string;
      signature: string;
      message: string;
    };

export type BrowserWallet = 'tp' | 'binance';

export const HANDOFF_LIFETIME_MS = 600_000;

export function isHandoffAlive(createdAt: number, now = Date.now()): boolean {
  return now - createdAt <= HANDOFF_LIFETIME_MS;
}

/** The parts of a return link, compared without regard to case where links are. */
export function splitLink(url: string) {
  const match = /^([a-z][a-z0-9+.-]*):\/\/([^/?#]*)\/?([^?#]*)(?:\?([^#]*))?/i.exec(url.trim());
  if (!match) return undefined;
  const [, scheme = '', host = '', path = '', query = ''] = match;
  const fields = readQuery(query);
  if (!fields) return undefined;
  return {
    scheme: scheme.toLowerCase(),
    host: host.toLowerCase(),
    path: path.toLowerCase(),
    query: fields,
  };
}

/** Unlike a form's query, "+" stays "+" here: signed texts travel in base64. */
function readQuery(query: string): Map<string, string> | undefined {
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

function decodeText(base64Url: string): string | undefined {
  try {
    const binary = atob(base64Url.replaceAll('-', '+').replaceAll('_', '/'));
    const bytes = Uint8Array.from(binary, (letter) => letter.charCodeAt(0));
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes);
  } catch {
    return undefined;
  }
}

export function readSignedCallback(query: Map<string, string>): WalletBridgeCallback {
  const state = query.get('state')?.trim() || undefined;
  const error = query.get('error') || query.get('err');
  if (error) return { state, error };
  const walletAddress = query.get('walletAddress') || query.get('address');
  const signature = query.get('signature');
  const encoded = query.get('messageB64');
  const message = (encoded && decodeText(encoded)) || query.get('message');
  if (!state || !walletAddress || !signature || !message)
    return { state, error: 'invalid_callback' };
  return { state, walletAddress, signature, message };
}
