import Constants from 'expo-constants';
import { NativeModules } from 'react-native';
import type { NativeConfig } from './nativeConfig.types';

/** The native module's record, else the one that the build configuration carries. */
export function readNativeConfig(): NativeConfig {
  const native: unknown = NativeModules.AppConfig;
  if (native && typeof native === 'object') return native as NativeConfig;
  const built: unknown = Constants.expoConfig?.extra?.appConfig;
  return built && typeof built === 'object' ? (built as NativeConfig) : {};
}
