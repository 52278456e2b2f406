import { resolve } from 'node:path';

/** A service that writes recordings out, in every language. */
export interface SpeechSettings {
  /** The address of the usual speech API, such as "http://localhost:8000/v1". */
  url: string;
  key: string;
  model: string;
}

/** A service with a model that answers questions to the assistant. */
export interface ModelSettings {
  /** The address of the usual chat API, such as "http://localhost:11434/v1". */
  url: string;
  key: string;
  /** Without one, the first that the service names. */
  model: string;
}

/** A server for calls and live rooms beyond this machine. */
export interface LiveKitSettings {
  url: string;
  key: { id: string; secret: string };
}

export interface LocalSettings {
  /** The app's own address; the core API and the web host take the two ports behind it. */
  port: number;
  appOrigin: string;
  apiOrigin: string;
  webOrigin: string;
  /** The e-mail address for people whose account was closed. */
  supportEmail: string;
  /** Where the store and all uploaded bytes live. */
  dataFolder: string;
  /** The built app; without it only the services answer. */
  appFolder: string;
  /** While developing: the address of the bundler that builds the app on request. */
  bundler: string | null;
  /** How long the brand picture shows at least; the app's own time without one. */
  shortestSplashMs?: number;
  /** Shows the app's pages for developers. */
  developerPages: boolean;
  /** "0" places calls through the app's own call kit; the app's own choice without a word. */
  liveKitCalls?: string;
  /** "0" gives the tab "Live" the rooms with seats; the app's own choice without a word. */
  liveKitLive?: string;
  /** "1" lets viewers of rooms with seats give something; the app's own choice without a word. */
  gifts?: string;
  /** Other hosts from which the app may load pictures and recordings. */
  fileHosts?: string;
  /** This build's project at the public relay between apps and wallets; without one there is none. */
  walletRelayProject?: string;
  /** Opens the control door, through which tests and developers steer the services. */
  control: boolean;
  /** Without one, this machine itself recognises English. */
  speech: SpeechSettings | null;
  /** Without one, the assistant knows only the app's help. */
  ai: ModelSettings | null;
  /** Without one, calls and live rooms run on this machine. */
  liveKit: LiveKitSettings | null;
  /** The file of a Firebase service account; without one, closed phones hear of no messages. */
  firebaseAccount: string | null;
}

/** A setting that can't be; its message tells the user what to change. */
export class SettingError extends Error {
  override name = 'SettingError';
}

function readLiveKit(environment: NodeJS.ProcessEnv): LiveKitSettings | null {
  const {
    VORNA_LIVEKIT_URL: url,
    VORNA_LIVEKIT_KEY: id,
    VORNA_LIVEKIT_SECRET: secret,
  } = environment;
  if (!url) return null;
  if (!/^wss?:\/\//.test(url)) {
    throw new SettingError(`VORNA_LIVEKIT_URL must begin with "ws://" or "wss://", not "${url}".`);
  }
  if (!id || !secret) {
    throw new SettingError('VORNA_LIVEKIT_URL needs VORNA_LIVEKIT_KEY and VORNA_LIVEKIT_SECRET.');
  }
  return { url, key: { id, secret } };
}

function readTime(name: string, given: string): number {
  const time = Number(given);
  if (Number.isInteger(time) && time >= 0) return time;
  throw new SettingError(`${name} must be a number of milliseconds, not "${given}".`);
}

export function readSettings(environment: NodeJS.ProcessEnv): LocalSettings {
  const port = Number(environment.VORNA_PORT ?? 4600);
  if (!Number.isInteger(port) || port < 1 || port > 65533) {
    throw new SettingError(`VORNA_PORT must be a port number, not "${environment.VORNA_PORT}".`);
  }
  const splash = environment.VORNA_SPLASH_MS;
  const origin = (offset: number) => `http://localhost:${port + offset}`;
  return {
    port,
    appOrigin: origin(0),
    apiOrigin: origin(1),
    webOrigin: origin(2),
    supportEmail: environment.EXPO_PUBLIC_ACCOUNT_SUPPORT_EMAIL || 'support@vorna.example',
    dataFolder: resolve(environment.VORNA_DATA || '.data'),
    appFolder: resolve(environment.VORNA_APP ?? 'dist'),
    bundler: environment.VORNA_BUNDLER || null,
    ...(splash && { shortestSplashMs: readTime('VORNA_SPLASH_MS', splash) }),
    developerPages: environment.VORNA_DEVELOPER_PAGES === 'on',
    liveKitCalls: environment.LIVEKIT_CALL_ENABLED,
    liveKitLive: environment.LIVEKIT_LIVE_ENABLED,
    gifts: environment.GIFT_FEATURE_ENABLED,
    fileHosts: environment.FILE_HOSTS,
    walletRelayProject: environment.WALLET_RELAY_PROJECT,
    control: environment.VORNA_CONTROL !== 'off',
    speech: environment.VORNA_SPEECH_URL
      ? {
          url: environment.VORNA_SPEECH_URL.replace(/\/+$/, ''),
          key: environment.VORNA_SPEECH_KEY ?? '',
          model: environment.VORNA_SPEECH_MODEL ?? 'whisper-1',
        }
      : null,
    ai: environment.VORNA_AI_URL
      ? {
          url: environment.VORNA_AI_URL.replace(/\/+$/, ''),
          key: environment.VORNA_AI_KEY ?? '',
          model: environment.VORNA_AI_MODEL ?? '',
        }
      : null,
    liveKit: readLiveKit(environment),
    firebaseAccount: environment.VORNA_FIREBASE_ACCOUNT || null,
  };
}
