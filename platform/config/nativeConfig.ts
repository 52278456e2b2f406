import Constants from 'expo-constants';
import type { NativeConfig } from './nativeConfig.types';
import { nativeModule } from './nativeModule';

/** The native module's record, else the one that the build configuration carries. */
export function readNativeConfig(): NativeConfig {
  if (nativeModule) return nativeModule as unknown as NativeConfig;
  const built: unknown = Constants.expoConfig?.extra?.appConfig;
  return built && typeof built === 'object' ? (built as NativeConfig) : {};
}
