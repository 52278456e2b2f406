import { expect, it, vi } from 'vitest';
import './roomSocket';

vi.hoisted(() => {
  globalThis.fetch = () => new Promise(() => undefined);
});

it('waits for no answer about a failed line for longer than some seconds', async () => {
  vi.useFakeTimers();
  const answer = fetch('http://127.0.0.1:9/rtc/validate?access_token=x').catch(() => 'none');
  await vi.advanceTimersByTimeAsync(5000);
  vi.useRealTimers();
  expect(await answer).toBe('none');
});

it.each([
  ['a room', '/rtc/v1?access_token=x', 1],
  ['anything else', '/im', 0],
])('tells at once that a line to %s is closed: %s', (_, path, times) => {
  const line = new WebSocket(`ws://127.0.0.1:9${path}`);
  const hear = vi.fn();
  line.onclose = hear;
  line.close(1000);
  expect(hear).toHaveBeenCalledTimes(times);
});
