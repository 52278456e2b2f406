import { NativeModules } from 'react-native';

type NativeMethod = (...args: readonly unknown[]) => unknown;

/** A method of the app's own native module; a build may lack any of them. */
export function nativeMethod(name: string): NativeMethod | undefined {
  const module: Record<string, unknown> | undefined = NativeModules.AppConfig;
  const method = module?.[name];
  return typeof method === 'function' ? (...args) => method(...args) : undefined;
}

/** Lets the native side take its start picture away, once the first frame is drawn. */
export function tellAppRendered(): () => void {
  let frame = requestAnimationFrame(() => {
    frame = requestAnimationFrame(() => {
      try {
        nativeMethod('vornaAppRendered')?.();
      } catch (error) {
        console.warn('[Startup] notify native app rendered failed:', error);
      }
    });
  });
  return () => cancelAnimationFrame(frame);
}
