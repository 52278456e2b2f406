import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { sessionStore } from '@/foundation/session/sessionStore';
import { takeReplayLink, openPendingReplay } from './replayLinks';

const app = vi.hoisted(() => ({
  bottomPage: 'Splash',
  opened: [] as string[],
  listeners: new Set<() => void>(),
}));
vi.mock('@/foundation/navigation/navigationRef', () => ({
  navigationRef: {
    isReady: () => true,
    addListener(_event: string, listener: () => void) {
      app.listeners.add(listener);
      return () => app.listeners.delete(listener);
    },
    getRootState: () => ({ routes: [{ name: app.bottomPage }] }),
    navigate: (_page: string, params: { replayId: string }) => app.opened.push(params.replayId),
  },
}));
vi.mock('@/foundation/session/sessionStore', async () => {
  const { createStore } = await import('@/foundation/flow/store');
  return { sessionStore: createStore<object>({ auth: null }) };
});

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('opens a replay once for each time it is asked for, and not before the tabs are there', async () => {
  takeReplayLink('vorna://replay/r1');
  await vi.advanceTimersByTimeAsync(1000);
  sessionStore.set((state) => ({ ...state, auth: { accessToken: 'token' } as never }));
  void openPendingReplay();
  await vi.advanceTimersByTimeAsync(2000);
  expect(app.opened).toEqual([]);

  app.bottomPage = 'Main';
  for (const listener of app.listeners) listener();
  await vi.advanceTimersByTimeAsync(0);
  expect(app.opened).toEqual(['r1']);

  takeReplayLink('vorna://replay/r1');
  await vi.advanceTimersByTimeAsync(1500);
  expect(app.opened).toEqual(['r1']);
  takeReplayLink('vorna://replay/r1');
  await vi.advanceTimersByTimeAsync(0);
  expect(app.opened).toEqual(['r1', 'r1']);
});
