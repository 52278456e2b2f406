import { readNativeConfig } from './nativeConfig';

export interface ServiceAddress {
  /** Base of the chat service's uploads, without a trailing slash. */
  api: string;
  /** The chat service's own line. */
  im: string;
}

/** Where the chat service answers: beside the core API, unless the build names another place. */
export function serviceAddress(): ServiceAddress {
  const config = readNativeConfig();
  const base = config.IM_SERVICE_URL ?? config.API_BASE_URL;
  const api = (typeof base === 'string' ? base : '').replace(/\/+$/, '');
  return { api, im: `${api.replace(/^http/, 'ws')}/im` };
}
