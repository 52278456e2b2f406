import { requireOptionalNativeModule } from 'expo';
import type { NativeModule } from 'expo-modules-core/types';
import { AppRegistry } from 'react-native';
import type { NativeEvents, NativeMethods } from './nativeMethods.types';

// React Native stops the app's timers while another app is in front, unless a task runs. The native
// side begins and ends this one with the service of a call or a live.
AppRegistry.registerHeadlessTask('VornaTimers', () => () => new Promise(() => {}));

/** Null in a build without it. */
export const nativeModule = requireOptionalNativeModule<
  NativeModule<{ [E in keyof NativeEvents]: NativeEvents[E] }> & Partial<NativeMethods>
>('AppConfig');
