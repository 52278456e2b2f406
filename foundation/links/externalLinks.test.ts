import { afterEach, describe, expect, it, vi } from 'vitest';
import { getWebLoginBaseUrl } from '@/foundation/config/appConfig';
import { changeLanguage } from '@/foundation/i18n/language';
import { canOpenLink, openLink } from '@/platform/device/openLink';
import {
  isOpenableExternalUrl,
  normalizeExternalUrl,
  safeOpenUrl,
  shouldInterceptWebViewUrl,
} from './externalLinks';

vi.mock('@/platform/device/openLink', () => ({ canOpenLink: vi.fn(), openLink: vi.fn() }));

afterEach(() => {
  delete window.__VORNA_APP_CONFIG__;
  vi.resetAllMocks();
});

describe('a link to use', () => {
  it.each([
    ['  https://a.example/x ', 'https://a.example/x'],
    ['intent://pay/1#Intent;package=x;SCHEME=TPDapp;end', 'tpdapp://pay/1'],
    ['INTENT://pay/1', 'vorna://pay/1'],
    ['intent://#Intent;scheme=okx;end', 'intent://#Intent;scheme=okx;end'],
    ['', ''],
  ])('%s becomes %s', (link, expected) => expect(normalizeExternalUrl(link)).toBe(expected));

  it.each([
    ['www.vorna.example', false],
    ['java\nscript:alert(1)', false],
    ['mailto:a@b.example', true],
  ])('%j has a scheme: %s', (link, expected) => expect(isOpenableExternalUrl(link)).toBe(expected));
});

it.each([
  ['WC:abc@2', true],
  ['okxweb3://x', true],
  ['tpdapp://x', false],
  ['https://www.okx.com/download?deeplink=x', true],
  ['https://www.okx.com/help', false],
  ['', false],
])('a page inside the app leaves %s to the system: %s', (link, expected) =>
  expect(shouldInterceptWebViewUrl(link)).toBe(expected),
);

describe('opening a link', () => {
  it.each([
    { link: 'https://a.example', known: true, opens: true, answer: true },
    { link: 'https://a.example', known: true, opens: false, answer: false },
    { link: 'okxweb3://x', known: false, opens: true, answer: false },
    { link: 'tpdapp://x', known: false, opens: true, answer: true },
    { link: 'intent://', known: true, opens: true, answer: false },
    { link: 'mailto:a@b.example', known: true, opens: true, answer: true },
    { link: 'mailto:a@b.example', known: true, opens: true, answer: false, webPagesOnly: true },
  ])(
    '$link (known to the system: $known, opens: $opens, only web pages: $webPagesOnly) gives $answer',
    async ({ link, known, opens, answer, webPagesOnly }) => {
      vi.mocked(canOpenLink).mockResolvedValue(known);
      vi.mocked(openLink).mockResolvedValue(opens);
      expect(await safeOpenUrl(link, { webPagesOnly })).toBe(answer);
    },
  );
});

it('a page of our own is told the language of the app, nobody else’s is', async () => {
  vi.mocked(canOpenLink).mockResolvedValue(true);
  window.__VORNA_APP_CONFIG__ = { WEB_LOGIN_BASE_URL: 'https://web.example' };
  const own = `${getWebLoginBaseUrl()}/explorer/tx/0x1`;
  await changeLanguage('zh');
  await safeOpenUrl(own);
  await safeOpenUrl('https://a.example/tx/0x1');
  expect(vi.mocked(openLink).mock.calls).toEqual([
    [`${own}?_vornaLang=zh`],
    ['https://a.example/tx/0x1'],
  ]);
});
