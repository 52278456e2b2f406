/** The measures of the system's bars, beside the safe area that the window reports. */
export interface SystemBars {
  /** 0 where the platform has no such number. */
  apiLevel: number;
  statusBarHeight: number;
  /** The navigation bar as the native side measures it; null where it can't. */
  measureNavigationBar(): Promise<number | null>;
}
