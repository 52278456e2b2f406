// @ts-check
const TEXTS = {
  en: {
    switch: '中文',
    title: 'Talk, share, cheer.',
    subtitle: 'Everyone you know, in one place.',
    bubble1: 'Are you coming on Saturday?',
    bubble2: 'Already packed 🎒',
    people: 'Living on this machine',
    orEmail: 'or with your e-mail',
    name: 'Your name',
    email: 'E-mail',
    password: 'Password',
    newPassword: 'Password, 8 characters or more',
    reveal: 'Show what I type',
    signIn: 'Sign in',
    signUp: 'Create account',
    toSignUp: 'New here? Create an account',
    toSignIn: 'Have an account? Sign in',
    wallet: 'Wallet',
    google: 'Google',
    agree: ['By continuing you agree to the ', 'Terms', ' and the ', 'Privacy Policy', '.'],
    no_name: 'What do people call you?',
    no_email: 'An e-mail address looks like name@example.com.',
    no_password: 'The password is missing.',
    short_password: 'Choose a password of at least 8 characters.',
    wrong_password:
      'This e-mail and password don’t fit together. Forgotten it? A wallet that you have bound signs you in, too.',
    email_taken: 'This e-mail has an account already. Sign in instead.',
    not_in_use: 'This account has been deactivated. To get it back, write to',
    offline: 'The server can’t be reached. Try again in a moment.',
  },
  zh: {
    switch: 'English',
    title: '聊天、分享、发红包',
    subtitle: '你在意的人，都在这里',
    bubble1: '周六一起去吗？',
    bubble2: '行李都收好了 🎒',
    people: '这台电脑上的住户',
    orEmail: '或使用邮箱',
    name: '你的名字',
    email: '邮箱',
    password: '密码',
    newPassword: '设置密码（至少 8 个字符）',
    reveal: '显示输入内容',
    signIn: '登录',
    signUp: '注册',
    toSignUp: '第一次来？创建账号',
    toSignIn: '已有账号？去登录',
    wallet: '钱包登录',
    google: 'Google',
    agree: ['继续即表示你同意', '用户协议', '和', '隐私政策', '。'],
    no_name: '请输入你的名字',
    no_email: '请输入正确的邮箱地址，例如 name@example.com',
    no_password: '请输入密码',
    short_password: '密码至少需要 8 个字符',
    wrong_password: '邮箱或密码不正确。忘记密码？用已绑定的钱包也可以登录。',
    email_taken: '该邮箱已注册，请直接登录',
    not_in_use: '该账号已被停用，如需恢复请联系客服：',
    offline: '暂时无法连接服务器，请稍后再试',
  },
};

const find = (selector) => /** @type {any} */ (document.querySelector(selector));
const api = find('meta[name="vorna-api"]').content;
const support = find('meta[name="vorna-support"]').content;
const language = () => /** @type {'en' | 'zh'} */ (document.documentElement.lang);
const text = (key) => TEXTS[language()][key] ?? key;
const say = (message) => window['ReactNativeWebView']?.postMessage(JSON.stringify(message));

let isNewcomer = false;
/** The key of the error text that shows; "" without an error. */
let fault = '';

function tell(key) {
  fault = key;
  find('.login-error').textContent = key && text(key);
  if (key === 'not_in_use') find('.login-error').append(' ', writeToSupport());
}

function draw() {
  tell(fault);
  for (const element of document.querySelectorAll('[data-text]')) {
    element.textContent = text(/** @type {HTMLElement} */ (element).dataset.text);
  }
  for (const field of document.querySelectorAll('[data-label]')) {
    const label = text(/** @type {HTMLElement} */ (field).dataset.label);
    field.setAttribute('placeholder', label);
    field.setAttribute('aria-label', label);
  }
  const [before, terms, between, privacy, after] = text('agree');
  find('#before').textContent = before;
  find('#terms').textContent = terms;
  find('#between').textContent = between;
  find('#privacy').textContent = privacy;
  find('#after').textContent = after;
  find('#name').hidden = !isNewcomer;
  find('#reveal').ariaLabel = text('reveal');
  find('#submit').textContent = text(isNewcomer ? 'signUp' : 'signIn');
  find('#switch-form').textContent = text(isNewcomer ? 'toSignIn' : 'toSignUp');
  find('#password').autocomplete = isNewcomer ? 'new-password' : 'current-password';
  find('#password').placeholder = text(isNewcomer ? 'newPassword' : 'password');
}

/** Tells the owner's device from those of strangers who guess a password. */
function device() {
  const known = localStorage.getItem('device') ?? `page-${crypto.randomUUID()}`;
  localStorage.setItem('device', known);
  return known;
}

async function ask(path, body) {
  const request = body && {
    method: 'POST',
    headers: {
      'Content-Type': 'application/json',
      'X-App-Language': language(),
      'X-Device-Fingerprint': device(),
    },
    body: JSON.stringify(body),
  };
  const response = await fetch(api + path, request).catch(() => {
    throw new Error('offline');
  });
  const answer = await response.json();
  if (response.ok) return answer;
  if (answer.userStatus) {
    // The app knows the penalty, and the way to appeal.
    const { errorCode, userStatus, appealToken } = answer;
    say({ type: 'LOGIN_DENIED', payload: { errorCode, userStatus, appealToken } });
    throw new Error('not_in_use');
  }
  throw new Error([answer.message].flat().join(' '));
}

function writeToSupport() {
  const link = document.createElement('a');
  link.href = `mailto:${support}`;
  link.textContent = support;
  return link;
}

let isBusy = false;
async function enter(path, body) {
  if (isBusy) return;
  isBusy = true;
  find('#submit').disabled = true;
  tell('');
  try {
    const payload = await ask(path, body);
    say({ type: 'LOGIN_SUCCESS', payload: { ...payload, loginMethod: 'email' } });
  } catch (error) {
    tell(error.message);
    rest();
  }
}
function rest() {
  isBusy = false;
  find('#submit').disabled = false;
}
// The app calls these when a sign-in has ended without leaving the page.
window['__vornaOnLoginEnd'] = rest;
window['__vornaOnGoogleLoginEnd'] = rest;
window['__vornaOnOkxLoginEnd'] = rest;

async function offerPeople() {
  const people = await ask('/user-api/auth/local-people').catch(() => []);
  for (const person of people) {
    const button = document.createElement('button');
    const picture = new Image();
    picture.src = person.profileImage;
    picture.alt = '';
    const name = document.createElement('span');
    name.textContent = person.name.split(' ')[0];
    button.append(picture, name);
    button.onclick = () => enter('/user-api/auth/local-people', { imUserId: person.imUserId });
    find('.people').append(button);
  }
  find('#people').hidden = people.length === 0;
}

/** The first field that has to be filled in differently, and what to say about it. */
function firstFault() {
  const [name, email, password] = ['#name', '#email', '#password'].map(find);
  if (isNewcomer && !name.value.trim()) return [name, 'no_name'];
  if (!email.validity.valid || !/@.+\../.test(email.value)) return [email, 'no_email'];
  if (!password.value) return [password, 'no_password'];
  if (isNewcomer && password.value.length < 8) return [password, 'short_password'];
  return null;
}

find('form').oninput = ({ target }) => {
  if (!target.ariaInvalid) return;
  target.ariaInvalid = null;
  tell('');
};
find('form').onsubmit = (event) => {
  event.preventDefault();
  const [wrong, why] = firstFault() ?? [];
  for (const field of document.querySelectorAll('.field')) {
    field.ariaInvalid = field === wrong ? 'true' : null;
  }
  if (wrong) {
    tell(why);
    wrong.focus();
    return;
  }
  const form = Object.fromEntries(new FormData(find('form')));
  void enter(isNewcomer ? '/user-api/auth/email/register' : '/user-api/auth/email/login', form);
};
find('#switch-form').onclick = () => {
  isNewcomer = !isNewcomer;
  fault = '';
  for (const field of document.querySelectorAll('.field')) field.ariaInvalid = null;
  draw();
  find(isNewcomer ? '#name' : '#email').focus();
};
find('.login-language-switch').onclick = () => {
  document.documentElement.lang = language() === 'en' ? 'zh' : 'en';
  say({ type: 'SET_APP_LANGUAGE', language: language() });
  draw();
};
find('#reveal').onclick = () => {
  const isHidden = find('#password').type === 'password';
  find('#password').type = isHidden ? 'text' : 'password';
  find('#reveal').ariaPressed = String(isHidden);
};
find('#wallet').onclick = () => say({ type: 'NATIVE_WALLET_PICKER' });
find('#google').onclick = () => say({ type: 'NATIVE_GOOGLE_LOGIN' });
// Only a phone has Google's account chooser; in a browser the app shows this page in a frame.
find('#google').hidden = window !== window.top;
const legal = (page) => () =>
  say({ type: 'OPEN_LEGAL_PAGE', path: (language() === 'en' ? '/en' : '') + page });
find('#terms').onclick = legal('/terms');
find('#privacy').onclick = legal('/privacy');
window.onerror = (message, filename, lineno, colno) =>
  say({ type: 'H5_ERROR', payload: { source: 'window', message, filename, lineno, colno } });

draw();
void offerPeople();
