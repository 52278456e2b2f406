import { beforeEach, describe, expect, it, vi } from 'vitest';
import { allTexts } from './texts/allTexts';

beforeEach(() => {
  localStorage.clear();
  vi.resetModules();
});

async function startOn(locales: string[], stored?: string) {
  vi.spyOn(navigator, 'languages', 'get').mockReturnValue(locales);
  if (stored) localStorage.setItem('vorna_app_language_v1', stored);
  return { ...(await import('./language')), ...(await import('./texts')) };
}

describe('language', () => {
  it.each([
    [['zh-Hant-TW', 'en-US'], undefined, 'zh'],
    [['en-GB', 'zh-CN'], undefined, 'en'],
    [[], undefined, 'en'],
    [['zh-CN'], 'en', 'en'],
    [['en-US'], 'zh-CN', 'en'],
    [['en-US'], 'zh', 'zh'],
  ])('a phone in %s that remembers %s speaks %s', async (locales, stored, expected) => {
    const { appLocaleReady, getAppLanguageHeader, t } = await startOn(locales, stored);
    expect(getAppLanguageHeader()).toBe('zh');
    expect(await appLocaleReady()).toBe(expected);
    expect(getAppLanguageHeader()).toBe(expected);
    expect(t('common.cancel')).toBe(expected === 'zh' ? '取消' : 'Cancel');
  });

  it.each([
    [undefined, 'zh'],
    ['en', 'en'],
  ])(
    'follows an open phone into Chinese unless it remembers a choice: %s',
    async (stored, spoken) => {
      const { appLocaleReady, language } = await startOn(['en-US'], stored);
      await appLocaleReady();
      vi.spyOn(navigator, 'languages', 'get').mockReturnValue(['zh-CN']);
      window.dispatchEvent(new Event('languagechange'));
      expect(language.get()).toBe(spoken);
    },
  );

  it('keeps a choice that is made before the stored one is read', async () => {
    const { appLocaleReady, changeLanguage, language } = await startOn(['en-US'], 'en');
    const ready = appLocaleReady();
    void changeLanguage('zh-HK');
    expect([await ready, language.get()]).toEqual(['zh', 'zh']);
    expect(localStorage.getItem('vorna_app_language_v1')).toBe('zh');
  });
});

describe('texts', () => {
  it('puts values into their places', async () => {
    const { t } = await startOn(['en-US']);
    expect(t('loginAlert.penaltyDetailLine', { penalty: 'Ban', reason: '{{penalty}} $&' })).toBe(
      'Penalty: Ban, reason: {{penalty}} $&',
    );
  });

  it('asks for the same values in both languages', () => {
    const placeholders = (text: string) => (text.match(/{{\w+}}/g) ?? []).sort();
    const uneven = Object.entries(allTexts).filter(
      ([, [en, zh]]) => placeholders(en).join() !== placeholders(zh).join(),
    );
    expect(uneven).toEqual([]);
  });
});
