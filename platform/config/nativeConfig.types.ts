/** The build's own record as the native side holds it; any key may be missing. */
export type NativeConfig = Readonly<Record<string, unknown>>;
