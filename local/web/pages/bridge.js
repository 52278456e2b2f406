// @ts-check
// Runs in a wallet's own browser: asks that wallet, and returns to the app by a link.
const query = new URLSearchParams(location.search);
const view = /** @type {HTMLElement} */ (document.querySelector('.wallet'));
const { api = '', back = '', kind = '' } = view.dataset;
const appOrigin = /** @type {HTMLMetaElement} */ (
  document.querySelector('meta[name="vorna-app-origin"]')
).content;

const fromBase64 = (text) =>
  new TextDecoder().decode(Uint8Array.from(atob(text), (letter) => letter.charCodeAt(0)));
const toBase64Url = (text) =>
  btoa(String.fromCharCode(...new TextEncoder().encode(text)))
    .replaceAll('+', '-')
    .replaceAll('/', '_')
    .replace(/=+$/, '');
const toHex = (text) =>
  `0x${Array.from(new TextEncoder().encode(text), (byte) => byte.toString(16).padStart(2, '0')).join('')}`;

const testWallet = async () => (await import('./testWallet.js')).testWallet;

/** The wallet that this browser announces; the test wallet only where there is no other. */
async function findWallet() {
  /** @type {any[]} */
  const found = [];
  const listen = (event) => found.push(event.detail);
  window.addEventListener('eip6963:announceProvider', listen);
  window.dispatchEvent(new Event('eip6963:requestProvider'));
  await new Promise((resolve) => setTimeout(resolve, 150));
  window.removeEventListener('eip6963:announceProvider', listen);
  const injected =
    found[0]?.provider ?? Reflect.get(window, 'okxwallet') ?? Reflect.get(window, 'ethereum');
  return injected ?? testWallet();
}

let isClosing = false;
addEventListener('pagehide', () => (isClosing = true));

/** A wallet app opens this link itself; a browser hands it over by a page of the app's own origin. */
function goBack(fields) {
  const names = { state: query.get('state') ?? '', wallet: query.get('wallet') ?? '' };
  const place = query.get('connectOnly') === '1' ? back.replace('/bind', '/connect') : back;
  const link = `${place}?${new URLSearchParams({ ...names, ...fields })}`;
  // A page that is being closed leads nowhere any more; the one that has opened it still hears it.
  if (isClosing) return window.opener?.postMessage(link, appOrigin);
  // The way back in the browser must not lead here: the wallet would be asked to pay again.
  location.replace(`${appOrigin}/return.html?link=${encodeURIComponent(link)}`);
}

/** The text that only this address can sign for this purpose. */
async function textToSign(walletAddress) {
  const given = query.get('signMessageB64');
  if (given) return fromBase64(given);
  const response = await fetch(`${api}/user-api/auth/wallet/nonce`, {
    method: 'POST',
    headers: {
      'Content-Type': 'application/json',
      'X-App-Language': document.documentElement.lang,
    },
    body: JSON.stringify({ walletAddress, chainType: 'evm', purpose: kind }),
  });
  if (!response.ok) throw new Error(`HTTP ${response.status}`);
  return (await response.json()).message;
}

async function prove(wallet, address) {
  if (query.get('connectOnly') === '1') return { walletAddress: address };
  const message = await textToSign(address);
  const params = [toHex(message), address];
  const signature = await wallet.request({ method: 'personal_sign', params });
  return { walletAddress: address, signature, messageB64: toBase64Url(message) };
}

const LETTERS = '123456789ABCDEFGHJKLMNPQRSTUVWXYZabcdefghijkmnopqrstuvwxyz';
/** Writes bytes as Base58: wallets give signatures in bytes, and links carry text. */
function toBase58(bytes) {
  let number = bytes.reduce((sum, byte) => sum * 256n + BigInt(byte), 0n);
  let text = '';
  for (; number > 0n; number /= 58n) text = LETTERS[Number(number % 58n)] + text;
  const zeros = bytes.findIndex((byte) => byte !== 0);
  return '1'.repeat(zeros < 0 ? bytes.length : zeros) + text;
}

/** Proves a Solana address, to which rewards are paid, by signing a text. */
async function proveOnSolana(expected) {
  const wallet = Reflect.get(window, 'okxwallet')?.solana ?? (await testWallet()).solana;
  const { publicKey } = await wallet.connect();
  const address = String(publicKey);
  if (expected && expected !== address) {
    return { error: 'address_mismatch', walletAddress: address, expectedAddress: expected };
  }
  const message = await textToSign(address);
  const { signature } = await wallet.signMessage(new TextEncoder().encode(message));
  const text = typeof signature === 'string' ? signature : toBase58(Array.from(signature));
  return { walletAddress: address, signature: text, messageB64: toBase64Url(message) };
}

async function proveOrPay(expected) {
  const wallet = await findWallet();
  const [address = ''] = await wallet.request({ method: 'eth_requestAccounts' });
  if (expected && expected.toLowerCase() !== address.toLowerCase()) {
    return { error: 'address_mismatch', walletAddress: address, expectedAddress: expected };
  }
  return kind === 'sign' ? pay(wallet) : prove(wallet, address);
}

const isRefusal = (error) => error?.code === 4001 || error?.code === 5000;

async function pay(wallet) {
  const transaction = JSON.parse(fromBase64(query.get('txB64') ?? ''));
  const { chainId } = transaction;
  try {
    await wallet.request({ method: 'wallet_switchEthereumChain', params: [{ chainId }] });
  } catch {
    return { error: 'chain_switch_failed' };
  }
  const params = [transaction];
  try {
    return { signedTx: await wallet.request({ method: 'eth_signTransaction', params }) };
  } catch (error) {
    // Most wallets sign only what they send themselves.
    if (![4200, -32601].includes(error?.code)) throw error;
  }
  if (query.get('signOnly') === '1') return { error: 'sign_only_unsupported' };
  try {
    return { txHash: await wallet.request({ method: 'eth_sendTransaction', params }) };
  } catch (error) {
    if (isRefusal(error)) throw error;
    // The wallet was asked to send the payment, and may have done so.
    return { error: 'sign_failed', unknown: '1' };
  }
}

const expected = ['expectedFrom', 'fromAddress', 'expectedAddress', 'walletAddress']
  .map((name) => query.get(name))
  .find(Boolean);
try {
  const isSolana = query.get('chain') === 'solana';
  goBack(await (isSolana ? proveOnSolana(expected) : proveOrPay(expected)));
} catch (error) {
  goBack({ error: isRefusal(error) ? 'cancelled' : 'sign_failed' });
}
