// @ts-check
const view = /** @type {HTMLElement} */ (document.querySelector('.wallet'));
const { state = '', brand = '', address = '', api = '', return: returnLink = '' } = view.dataset;
const appOrigin = /** @type {HTMLMetaElement} */ (
  document.querySelector('meta[name="vorna-app-origin"]')
).content;
const button = (id) => /** @type {HTMLButtonElement} */ (document.getElementById(id));

const post = async (url, body) => {
  const headers = { 'Content-Type': 'application/json' };
  const response = await fetch(url, { method: 'POST', headers, body: JSON.stringify(body) });
  if (!response.ok) throw new Error(`HTTP ${response.status}`);
  return response.json();
};

/** A wallet app opens this link itself; a browser hands it over by a page of the app's own origin. */
function goBack(fields) {
  const link = `${returnLink}?${new URLSearchParams({ state, wallet: brand, ...fields })}`;
  location.href = `${appOrigin}/return.html?link=${encodeURIComponent(link)}`;
}

const base64Url = (text) =>
  btoa(String.fromCharCode(...new TextEncoder().encode(text)))
    .replaceAll('+', '-')
    .replaceAll('/', '_')
    .replace(/=+$/, '');

button('reject').onclick = () => goBack({ error: 'cancelled' });
try {
  const { message } = await post(`${api}/user-api/auth/wallet/nonce`, {
    walletAddress: address,
    chainType: 'evm',
    purpose: 'login',
  });
  /** @type {HTMLElement} */ (view.querySelector('code')).textContent = message;
  button('sign').disabled = false;
  button('sign').onclick = async () => {
    const { signature } = await post('/pages/sign', { message });
    goBack({ walletAddress: address, signature, messageB64: base64Url(message) });
  };
} catch {
  goBack({ error: 'sign_failed' });
}
