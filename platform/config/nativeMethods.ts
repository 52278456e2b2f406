import { nativeModule } from './nativeModule';
import type { NativeMethods } from './nativeMethods.types';

/** A method of the app's own native module; a build may lack any of them. */
export const nativeMethod = <N extends keyof NativeMethods>(
  name: N,
): Partial<NativeMethods>[N] | undefined => nativeModule?.[name];

/** Lets the phone know how long the start took, once the first frame is drawn. */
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
