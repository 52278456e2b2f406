import { Platform } from 'react-native';
import { getUserCenterAppName } from '@/foundation/config/appConfig';
import { getAppLanguageHeader } from '@/foundation/i18n/language';
import { getDeviceFingerprint } from './fingerprint';

export type ClientHeaders = Record<string, string>;

function getVornaPlatform(): string {
  const system: string = Platform.OS;
  return ['ios', 'android', 'web'].includes(system) ? system : 'h5';
}

const bearer = (token?: string | null): ClientHeaders =>
  token ? { Authorization: `Bearer ${token}` } : {};

function vornaDeviceHeaders(): ClientHeaders {
  const fingerprint = getDeviceFingerprint();
  return {
    'X-Platform': getVornaPlatform(),
    ...(fingerprint && { 'X-Device-Fingerprint': fingerprint }),
  };
}

/** The headers of every request: the language, the platform and this installation. */
function vornaClientHeaders(token?: string | null, extra: ClientHeaders = {}): ClientHeaders {
  return {
    'X-App-Language': getAppLanguageHeader(),
    ...vornaDeviceHeaders(),
    ...extra,
    ...bearer(token),
  };
}

function userCenterRequestHeaders(token?: string | null): ClientHeaders {
  return { 'x-app-name': getUserCenterAppName(), ...bearer(token) };
}

export function mergeUserCenterHeaders(path: string, token?: string | null): ClientHeaders {
  const isUserCentre = path.startsWith('/user-api/');
  return {
    ...(isUserCentre && userCenterRequestHeaders(token)),
    ...vornaClientHeaders(token),
  };
}

/** Paths that get only the language header, and nothing about the device. */
const LANGUAGE_ONLY =
  /^\/api\/(app-version|im|live|call|wallet|redpacket|ugc\/reports|user\/(?!vorna-id\/check))\b/;

/** The client headers for a path of the core API. */
export const headersFor = (path: string, token: string | null): ClientHeaders =>
  LANGUAGE_ONLY.test(path)
    ? { ...bearer(token), 'X-App-Language': getAppLanguageHeader() }
    : mergeUserCenterHeaders(path, token);
