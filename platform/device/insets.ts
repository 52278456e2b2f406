import { Platform, StatusBar } from 'react-native';
import { nativeMethod } from '@/platform/config/nativeMethods';
import type { SystemBars } from './insets.types';

export const systemBars: SystemBars = {
  apiLevel: typeof Platform.Version === 'number' ? Platform.Version : 0,
  statusBarHeight: StatusBar.currentHeight ?? 0,
  async measureNavigationBar() {
    const inset = await nativeMethod('getNavigationBarBottomInset')?.();
    return inset !== undefined && Number.isFinite(inset) ? inset : null;
  },
};
