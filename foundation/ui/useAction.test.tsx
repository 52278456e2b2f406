import { act, useEffect } from 'react';
import { createRoot } from 'react-dom/client';
import { beforeEach, expect, it, vi } from 'vitest';
import { AppError } from '@/foundation/errors/appError';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import type { AuthData } from '@/foundation/session/session.types';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { useAction, type Action } from './useAction';

vi.mock('@/foundation/ui/toasts/toasts');

let end: { ok(value: string): void; fail(error: unknown): void };
const work = vi.fn(() => new Promise<string>((ok, fail) => (end = { ok, fail })));
let publish: Action<[], string>;

function PublishButton() {
  const action = useAction(work, 'failure.request');
  useEffect(() => void (publish = action));
  return null;
}

const signIn = (userId: string) => {
  currentAuthRef.current = { im: { userId } } as AuthData;
};
const refusal = new AppError('full', 'failure.groupGone');

beforeEach(async () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  vi.clearAllMocks();
  signIn('maya');
  const root = createRoot(document.createElement('div'));
  await act(async () => root.render(<PublishButton />));
  return () => act(async () => root.unmount());
});

it('runs once at a time, and can run again after a failure', async () => {
  let first: Promise<unknown> = Promise.resolve();
  await act(async () => {
    first = publish.run();
    expect(await publish.run()).toBeUndefined();
  });
  expect([work.mock.calls.length, publish.isRunning]).toEqual([1, true]);
  await act(async () => end.fail(refusal));
  expect([await first, publish.isRunning]).toEqual([undefined, false]);
  expect(showToast).toHaveBeenCalledWith({ type: 'error', text1: 'This group no longer exists' });
  await act(async () => {
    first = publish.run();
    end.ok('done');
  });
  expect(await first).toBe('done');
});

it('tells a failure to nobody who signs in meanwhile', async () => {
  await act(async () => void publish.run());
  signIn('leo');
  await act(async () => end.fail(refusal));
  expect(showToast).not.toHaveBeenCalled();
});
