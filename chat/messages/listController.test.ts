import { expect, it, vi } from 'vitest';
import { createMessageListController } from './listController';
import type { PlacedMessage } from './presentation';

it('shows what came while a message was held down, and does nothing until then', async () => {
  vi.useFakeTimers();
  let messages: PlacedMessage[] = [{ ID: 'a', time: 1, flow: 'in' }];
  const control = createMessageListController({
    messages: () => messages,
    isCompleted: () => true,
    oldestBoundary: () => 'a',
    align: async () => undefined,
    loadMoreMessage: async () => undefined,
  });
  const readMetrics = vi.fn(() => ({ offsetY: 0, contentHeight: 500, viewportHeight: 500 }));
  await control.open();
  control.onReady(readMetrics);
  control.onScrolledToEnd();
  await vi.advanceTimersByTimeAsync(1000);
  control.onGestureBegan();
  messages = [...messages, { ID: 'b', time: 2, flow: 'in' }];
  control.ingest();
  await vi.advanceTimersByTimeAsync(100);
  readMetrics.mockClear();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(control.drawn.get().messages).toHaveLength(1);
  expect(readMetrics).not.toHaveBeenCalled();
  control.onGestureEnded();
  await vi.advanceTimersByTimeAsync(1000);
  expect(control.drawn.get().messages).toHaveLength(2);
  control.close();
  vi.useRealTimers();
});
