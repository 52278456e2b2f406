import { NativeModules, Platform, StatusBar } from 'react-native';
import type { SystemBars } from './insets.types';

export const systemBars: SystemBars = {
  apiLevel: typeof Platform.Version === 'number' ? Platform.Version : 0,
  statusBarHeight: StatusBar.currentHeight ?? 0,
  async measureNavigationBar() {
    const measure: unknown = NativeModules.AppConfig?.getNavigationBarBottomInset;
    if (typeof measure !== 'function') return null;
    const inset = Number(await measure());
    return Number.isFinite(inset) ? inset : null;
  },
};
