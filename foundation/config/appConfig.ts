import { readNativeConfig } from '@/platform/config/nativeConfig';

/** Used where the build names no address: the services of a developer's own machine. */
export const DEVELOPMENT_WEB_HOST =
  process.env.EXPO_PUBLIC_DEVELOPMENT_WEB_HOST || 'http://localhost:4602';
const PRODUCTION_WEB_HOST = process.env.EXPO_PUBLIC_PRODUCTION_WEB_HOST || DEVELOPMENT_WEB_HOST;

/** Builds that don't name their version are at least this old. */
const VERSION_OF_OLD_BUILDS = '0.0.13';

/** The address for people whose account is refused. */
export const ACCOUNT_SUPPORT_EMAIL =
  process.env.EXPO_PUBLIC_ACCOUNT_SUPPORT_EMAIL || 'support@vorna.example';

export const readAppConfig = readNativeConfig;

const textOf = (key: string) => {
  const value = readAppConfig()[key];
  return typeof value === 'string' ? value : undefined;
};

export interface AppVersionMeta {
  displayName: string;
  versionName: string;
  versionCode: number;
}

export function getAppVersionMeta(): AppVersionMeta {
  const code = readAppConfig().APP_VERSION_CODE;
  return {
    displayName: textOf('APP_DISPLAY_NAME') ?? 'Vorna',
    versionName: textOf('APP_VERSION_NAME') ?? VERSION_OF_OLD_BUILDS,
    versionCode: typeof code === 'number' && Number.isFinite(code) ? code : 0,
  };
}

/** How long the brand picture shows at least. */
export function getShortestSplashMs(): number {
  const time = readAppConfig().SHORTEST_SPLASH_MS;
  return typeof time === 'number' && time >= 0 ? time : 2200;
}

/** The base of the legal pages and of the wallets' bridge pages, without a trailing slash. */
export function getLegalPageBaseUrl(): string {
  const base = readAppConfig().WEB_LOGIN_BASE_URL ?? readAppConfig().API_BASE_URL;
  if (typeof base !== 'string' || !/^https?:\/\//i.test(base)) return DEVELOPMENT_WEB_HOST;
  return base.replace(/\/$/, '');
}

/** The base of the hosted sign-in page. */
export function getWebLoginBaseUrl(): string {
  return textOf('WEB_LOGIN_BASE_URL') || textOf('API_BASE_URL') || PRODUCTION_WEB_HOST;
}

/** A second host that may serve the sign-in page; most builds have none. */
export function getWebLoginFallbackUrl(): string | undefined {
  return textOf('WEB_LOGIN_FALLBACK_URL') || undefined;
}

export function getUserCenterAppName(): string {
  return textOf('USER_CENTER_APP_NAME')?.trim() || 'core-web';
}

export function getGoogleWebClientId(): string {
  const fallback = '580726194813-kq3m7wzn2e5rbx8tyl4fc9udjp6hsvao.apps.googleusercontent.com';
  return (textOf('GOOGLE_WEB_CLIENT_ID') || fallback).trim();
}

/** Undefined in a build without usable push settings, which then never registers. */
export function getPushSettings(): { appId: number; appKey: string } | undefined {
  const appId = Number(readAppConfig().TENCENT_PUSH_SDK_APP_ID);
  const appKey = textOf('TENCENT_PUSH_APP_KEY')?.trim() ?? '';
  const isFilledIn =
    appKey !== '' && !appKey.includes('TENCENT_PUSH_APP_KEY') && !appKey.startsWith('$(');
  return Number.isInteger(appId) && appId > 0 && isFilledIn ? { appId, appKey } : undefined;
}

/** The base of the assistant's service; undefined in a build without one. */
export function getChatApiBaseUrl(): string | undefined {
  return textOf('CHAT_API_BASE_URL')?.trim().replace(/\/+$/, '') || undefined;
}

/** The model that answers where a question names none. */
export function getChatApiModelId(): number {
  const sent = readAppConfig().CHAT_API_MODEL_ID;
  const id = typeof sent === 'string' ? Number.parseInt(sent, 10) : Number(sent);
  return Number.isInteger(id) && id > 0 ? id : 30;
}

function readSwitch(key: string, fallback: boolean): boolean {
  const word = String(readAppConfig()[key] ?? '')
    .trim()
    .toLowerCase();
  if (word === '1' || word === 'true') return true;
  if (word === '0' || word === 'false') return false;
  return fallback;
}

/** Pages for developers, such as the Gallery; the services of this machine can ask for them too. */
export const hasDeveloperPages = (): boolean => __DEV__ || readSwitch('DEVELOPER_PAGES', false);

/**
 * Whether a model answers the assistant's questions. Without one it knows only Vorna's help, and the texts around it
 * say so.
 */
export const hasAssistantModel = (): boolean => readSwitch('CHAT_API_HAS_MODEL', true);

export function isLiveKitCallEnabled(): boolean {
  const channel = textOf('APP_CHANNEL')?.trim().toLowerCase();
  return readSwitch('LIVEKIT_CALL_ENABLED', channel === 'test' || channel === 'dev');
}

export const isLiveKitLiveEnabled = () => readSwitch('LIVEKIT_LIVE_ENABLED', true);

/** Whether viewers can send gifts in live rooms with seats. Gifts of others are shown either way. */
export const isGiftFeatureEnabled = () => readSwitch('GIFT_FEATURE_ENABLED', false);

// Whether the ways to voice calls, to money in chats and to NFTs are shown. A build that hides them changes this.
export const isVoiceCallEntryVisible = () => true;
export const isChatWalletToolsVisible = () => true;
export const isMyNftEntryVisible = () => true;
