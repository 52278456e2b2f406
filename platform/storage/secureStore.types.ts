/** Secrets kept encrypted on the device; they survive a restart. Any key text is allowed. */
export interface SecureStore {
  getItem(key: string): Promise<string | null>;
  setItem(key: string, value: string): Promise<void>;
  removeItem(key: string): Promise<void>;
}
