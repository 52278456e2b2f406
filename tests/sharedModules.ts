import { afterAll } from 'vitest';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import { sessionStore } from '@/foundation/session/sessionStore';

const atStart = sessionStore.get();

// The next test file finds the same modules, but nobody whom this one has signed in.
afterAll(() => {
  currentAuthRef.current = null;
  sessionStore.set({ ...atStart, auth: null });
});
