// @ts-check
// A wallet like those that browsers announce (EIP-6963, EIP-1193). It shows what it is asked for, and how it
// answers can be chosen; its keys stay with the services of this machine.
const isChinese = document.documentElement.lang.startsWith('zh');
const texts = isChinese
  ? {
      title: '测试钱包',
      connect: '连接账户',
      sign: '签名消息',
      pay: '确认转账',
      account: '账户',
      taken: '已使用',
      way: '应答方式',
      now: '立即签名',
      late: '20 秒后签名',
      send: '由钱包自行发送',
      unclear: '发送后不告知结果',
      network: '网络',
      token: '代币',
      to: '收款地址',
      amount: '金额',
      units: '最小单位数量',
      data: '数据',
      yes: '确认',
      no: '拒绝',
    }
  : {
      title: 'Test wallet',
      connect: 'Connect an account',
      sign: 'Sign a message',
      pay: 'Confirm a payment',
      account: 'Account',
      taken: 'in use',
      way: 'How it answers',
      now: 'Signs at once',
      late: 'Signs after 20 seconds',
      send: 'Sends it itself',
      unclear: 'Sends it, and doesn’t say so',
      network: 'Network',
      token: 'Token',
      to: 'To',
      amount: 'Amount',
      units: 'Smallest units',
      data: 'Data',
      yes: 'Approve',
      no: 'Reject',
    };

const STYLE = `
  :host { color-scheme: light dark }
  dialog { box-sizing: border-box; width: min(360px, 100vw - 32px); padding: 20px; border: 0; border-radius: 20px;
    background: light-dark(#fff, #23262d); color: light-dark(#14181f, #f3f4f6); font: 15px/1.4 system-ui }
  dialog::backdrop { background: rgb(0 0 0 / 45%) }
  h2 { margin: 0; font-size: 18px } p { margin: 4px 0 16px; color: light-dark(#667085, #9ca3af) }
  pre { max-height: 34vh; margin: 0 0 12px; padding: 12px; overflow: auto; border-radius: 12px; white-space: pre-wrap;
    overflow-wrap: anywhere; background: light-dark(#f5f6f8, #181a1f); font: 13px/1.5 ui-monospace, monospace }
  label { display: block; margin-bottom: 12px; color: light-dark(#667085, #9ca3af); font-size: 13px }
  select, button { box-sizing: border-box; width: 100%; min-height: 44px; border-radius: 12px; font: inherit; font-size: 15px }
  select { margin-top: 4px; padding: 0 10px; border: 1px solid light-dark(#d0d5dd, #475061); background: none; color: light-dark(#14181f, #f3f4f6) }
  div { display: flex; gap: 8px; margin-top: 16px }
  button { border: 0; background: light-dark(#eef1f5, #323741); color: inherit; font-weight: 600 }
  button[value=yes] { background: #0067fe; color: #fff }
`;

const failure = (code, message) => Object.assign(new Error(message), { code });
const home = new URL('./', import.meta.url);

const escaped = (text) => text.replace(/[&<>"']/g, (letter) => `&#${letter.codePointAt(0)};`);
const options = (choices, chosen) =>
  choices
    .map(([value, name]) => {
      const mark = value === chosen ? ' selected' : '';
      return `<option value="${escaped(value)}"${mark}>${escaped(name)}</option>`;
    })
    .join('');

/** Shows a request to the wallet's owner. Gives what was chosen; fails when it was refused. */
function ask(title, details, label, choices, chosen) {
  const host = document.body.appendChild(document.createElement('div'));
  const view = host.attachShadow({ mode: 'open' });
  const shown = details ? `<pre>${escaped(details)}</pre>` : '';
  const select = choices.length
    ? `<label>${label}<select>${options(choices, chosen)}</select></label>`
    : '';
  view.innerHTML =
    `<style>${STYLE}</style><dialog><h2>${texts.title}</h2><p>${title}</p>${shown}${select}` +
    `<div><button value="no">${texts.no}</button><button value="yes">${texts.yes}</button></div></dialog>`;
  const dialog = /** @type {HTMLDialogElement} */ (view.querySelector('dialog'));
  dialog.showModal();
  return new Promise((resolve, reject) => {
    const refuse = () => {
      host.remove();
      reject(failure(4001, 'User rejected the request'));
    };
    dialog.addEventListener('cancel', refuse);
    addEventListener('pagehide', refuse);
    dialog.addEventListener('click', ({ target }) => {
      if (!(target instanceof HTMLButtonElement)) return;
      if (target.value === 'no') return refuse();
      const value = view.querySelector('select')?.value ?? '';
      host.remove();
      resolve(value);
    });
  });
}

async function act(method, params) {
  const response = await fetch(new URL('wallet', home), {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ method, params, account: account?.name }),
  });
  const { result, error } = await response.json();
  if (error) throw failure(error.code, error.message);
  return result;
}

const fromHex = (text) => {
  const bytes = /^0x([0-9a-f]{2})*$/i.test(text) ? text.slice(2).match(/../g) : undefined;
  return bytes
    ? new TextDecoder().decode(Uint8Array.from(bytes, (byte) => Number.parseInt(byte, 16)))
    : text;
};

/** @type {{ name: string, address: string, solana: string } | undefined} */
let account;
/** How the payment that was just approved is to be answered. */
let way = 'now';
let chainId = '0x7a69';

/** A browser's wallet stays the same: it knows its account again, also after a log-out has emptied this host's storage. */
const MEMORY = '/test-wallet-account';
async function remembered(name = '') {
  try {
    const shelf = await caches.open('test-wallet');
    if (name) await shelf.put(MEMORY, new Response(name));
    return (await (await shelf.match(MEMORY))?.text()) ?? '';
  } catch {
    // Where a browser keeps nothing, the account is chosen each time.
    return '';
  }
}

/** The names of the networks and tokens of this machine. */
let names = { networks: {}, tokens: {} };

async function connect(chain = 'address') {
  const query = new URLSearchParams(location.search);
  const offer = new URL('accounts', home);
  // Adding a wallet needs one that isn't bound yet; a sign-in takes the account used before.
  const isNew = location.pathname.includes('bind') && chain === 'address' ? '1' : '0';
  const wish = query.get('wallet') ?? 'okx';
  offer.search = String(new URLSearchParams({ before: await remembered(), wish, isNew }));
  const { own, accounts, ...known } = await (await fetch(offer)).json();
  names = known;
  // The page's own wish comes first, and the account of the wallet app that it plays.
  const wanted = [...query.values()].map((value) => value.toLowerCase());
  const likely = accounts.find((one) => wanted.includes(one[chain].toLowerCase()));
  const choices = accounts.map(({ name, number, [chain]: address, isBound }) => [
    name,
    `${number ? `${texts.account} ${number}` : name} · ${isBound ? `${texts.taken} · ` : ''}${address.slice(0, 6)}…${address.slice(-4)}`,
  ]);
  const chosen = await ask(texts.connect, '', texts.account, choices, likely?.name ?? own);
  account = accounts.find(({ name }) => name === chosen);
  await remembered(chosen);
  return [account?.[chain]];
}

const units = (hex, decimals) => {
  const digits = BigInt(hex)
    .toString()
    .padStart(decimals + 1, '0');
  return `${digits.slice(0, -decimals)}.${digits.slice(-decimals)}`.replace(/\.?0+$/, '');
};

/** A payment in words: a transfer of coins, or a token's own transfer with its smallest units. */
function describe({ to, value, data = '0x', chainId: chain }) {
  const isToken = data.startsWith('0xa9059cbb');
  const { chainName = Number(chain), nativeSymbol = '' } = names.networks[Number(chain)] ?? {};
  const [symbol, decimals] = names.tokens[to?.toLowerCase()] ?? [];
  const amount = `0x${data.slice(74)}`;
  const lines = isToken
    ? [
        [texts.to, `0x${data.slice(34, 74)}`],
        ...(symbol
          ? [[texts.amount, `${units(amount, decimals)} ${symbol}`]]
          : [
              [texts.token, to],
              [texts.units, BigInt(amount)],
            ]),
      ]
    : [
        [texts.to, to],
        [texts.amount, `${units(value, 18)} ${nativeSymbol}`],
        ...(data === '0x' ? [] : [[texts.data, data]]),
      ];
  return [[texts.network, chainName], ...lines]
    .map(([name, text]) => `${name}: ${text}`)
    .join('\n');
}

async function pay(method, params) {
  if (method === 'eth_signTransaction') {
    const ways = ['now', 'late', 'send', 'unclear'].map((one) => [one, texts[one]]);
    way = await ask(texts.pay, describe(params[0]), texts.way, ways, 'now');
    if (way === 'send' || way === 'unclear') throw failure(4200, 'Signs only what it sends itself');
    if (way === 'late') await new Promise((wake) => setTimeout(wake, 20_000));
    return act(method, params);
  }
  if (way === 'now') await ask(texts.pay, describe(params[0]), '', [], '');
  const hash = await act(method, params);
  if (way === 'unclear') throw failure(-32000, 'The connection was lost');
  return hash;
}

export const testWallet = {
  async request({ method, params = [] }) {
    switch (method) {
      case 'eth_accounts':
        return account ? [account.address] : [];
      case 'eth_requestAccounts':
        return connect();
      case 'eth_chainId':
        return chainId;
      case 'wallet_switchEthereumChain':
        await act(method, params);
        chainId = params[0].chainId;
        return null;
      case 'personal_sign':
        await ask(texts.sign, fromHex(params[0]), '', [], '');
        return act(method, params);
      default:
        return pay(method, params);
    }
  },
  /** The interface that wallets have for Solana. */
  solana: {
    async connect() {
      const [publicKey] = await connect('solana');
      return { publicKey };
    },
    async signMessage(/** @type {Uint8Array} */ message) {
      await ask(texts.sign, new TextDecoder().decode(message), '', [], '');
      const bytes = Array.from(message, (byte) => byte.toString(16).padStart(2, '0')).join('');
      return { signature: await act('solana_signMessage', [`0x${bytes}`]) };
    },
  },
  on: () => testWallet,
  removeListener: () => testWallet,
};

const icon = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 1 1"><circle cx=".5" cy=".5" r=".5" fill="#0067fe"/></svg>`;
const detail = Object.freeze({
  info: Object.freeze({
    uuid: crypto.randomUUID(),
    name: texts.title,
    rdns: 'local.vorna.testwallet',
    icon: `data:image/svg+xml,${encodeURIComponent(icon)}`,
  }),
  provider: testWallet,
});
const announce = () =>
  window.dispatchEvent(new CustomEvent('eip6963:announceProvider', { detail }));
window.addEventListener('eip6963:requestProvider', announce);
announce();
