import type { NativeConfig } from './nativeConfig.types';

declare global {
  interface Window {
    /** Put into the page by the host that serves the app. */
    __VORNA_APP_CONFIG__?: NativeConfig;
  }
}

export function readNativeConfig(): NativeConfig {
  return typeof window === 'undefined' ? {} : (window.__VORNA_APP_CONFIG__ ?? {});
}
