/** Browsers have no native side. */
export const nativeModule = null;
