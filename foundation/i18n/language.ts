import { createStore } from '@/foundation/flow/store';
import { deviceRecord, textRecord } from '@/foundation/storage/storedRecord';
import { announceLanguage, onLocalesChange, preferredLocales } from '@/platform/device/locales';

export type AppLocale = 'zh' | 'en';

const storedChoice = deviceRecord(
  'vorna_app_language_v1',
  textRecord((text) => (text === 'en' || text === 'zh' ? text : undefined)),
);

function resolveAppLocale(tag: unknown): AppLocale {
  return String(tag ?? '')
    .trim()
    .toLowerCase()
    .startsWith('zh')
    ? 'zh'
    : 'en';
}

function findBestAvailableLanguage(): AppLocale {
  try {
    return resolveAppLocale(preferredLocales()[0]);
  } catch (error) {
    console.warn('[i18n]', error);
    return 'en';
  }
}

/** The language of everything on screen. Texts, the chat layer and requests follow it. */
export const language = createStore<AppLocale>(findBestAvailableLanguage());
announceLanguage(language.get());
language.subscribe(() => announceLanguage(language.get()));

// Servers hear "zh" until the stored choice is known.
let isChoiceKnown = false;
let isChosen = false;

// Without a choice in the app, it follows the phone's language, also when that changes while it is open.
onLocalesChange(() => {
  if (isChoiceKnown && !isChosen) language.set(findBestAvailableLanguage());
});

/** Whether the user has chosen the language in the app. */
export const isLanguageChosen = (): boolean => isChosen;

export const getAppLocale = (): AppLocale => (isChoiceKnown ? language.get() : 'zh');

/** The value of "X-App-Language". */
export const getAppLanguageHeader = getAppLocale;

/** Switches at once and remembers it for this device, across accounts. */
export async function changeLanguage(tag: unknown): Promise<void> {
  const chosen = resolveAppLocale(tag);
  isChoiceKnown = true;
  isChosen = true;
  language.set(chosen);
  await storedChoice.write(chosen);
}

async function loadPersistedAppLocale(): Promise<void> {
  const stored = await storedChoice.read();
  // A choice made meanwhile is newer than the stored one.
  if (!isChoiceKnown) {
    isChoiceKnown = true;
    isChosen = stored !== undefined;
    if (stored) language.set(stored);
  }
}

let loading: Promise<void> | undefined;

/** Settles when the stored choice applies; the first screen that shows texts waits for it. */
export async function appLocaleReady(): Promise<AppLocale> {
  await (loading ??= loadPersistedAppLocale());
  return language.get();
}
