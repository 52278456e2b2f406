import type { SystemBars } from './insets.types';

export const systemBars: SystemBars = {
  apiLevel: 0,
  statusBarHeight: 0,
  measureNavigationBar: async () => null,
};
