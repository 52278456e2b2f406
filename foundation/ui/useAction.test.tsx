import { act, useEffect } from 'react';
import { createRoot } from 'react-dom/client';
import { beforeEach, expect, it, vi } from 'vitest';
import { AppError } from '@/foundation/errors/appError';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import type { AuthData } from '@/foundation/session/session.types';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { explainFailure } from './attempt';
import { useAction, type Action } from './useAction';

vi.mock('@/foundation/ui/alerts/alerts');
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

it.each([
  ['tells no failure', () => end.fail(refusal)],
  ['goes on with nothing', () => end.ok('done')],
])('%s to whoever signs in meanwhile', async (_what, settle) => {
  let outcome: Promise<unknown> = Promise.resolve('never ran');
  await act(async () => void (outcome = publish.run()));
  signIn('leo');
  await act(async () => settle());
  expect(await outcome).toBeUndefined();
  expect(showToast).not.toHaveBeenCalled();
});

it.each([
  ['why it failed', refusal, 'This group no longer exists'],
  ['what to do where nobody knows why', new Error('x is undefined'), 'Please try again.'],
  ['nothing twice', new AppError('failed', 'discover.likeFailed'), 'Please try again.'],
])('explains below what failed %s', (_what, error, message) => {
  explainFailure('discover.likeFailed', 'discover.tryAgain')(error);
  expect(showThemedAlert).toHaveBeenCalledWith({ title: 'Like failed', message });
});
