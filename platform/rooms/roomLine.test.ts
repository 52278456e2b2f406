import { expect, it, vi } from 'vitest';
import './roomLine';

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
