import type { KeyValueStore } from './keyValue.types';

/** The browser's own storage; asynchronous like the phone's, so that no caller relies on less. */
export const keyValue: KeyValueStore = {
  getItem: async (key) => localStorage.getItem(key),
  setItem: async (key, value) => localStorage.setItem(key, value),
  removeItem: async (key) => localStorage.removeItem(key),
  getAllKeys: async () => Object.keys(localStorage),
  multiSet: async (pairs) => pairs.forEach(([key, value]) => localStorage.setItem(key, value)),
  multiRemove: async (keys) => keys.forEach((key) => localStorage.removeItem(key)),
};
