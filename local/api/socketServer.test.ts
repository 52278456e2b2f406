import type { WebSocket } from 'ws';
import { expect, it } from 'vitest';
import { sendToSocket } from './socketServer';

it('a crowd of phones that read nothing takes no more memory than a few', () => {
  const phones = Array.from({ length: 100 }, () => ({
    bufferedAmount: 0,
    isCut: false,
    send(text: string) {
      this.bufferedAmount += text.length;
    },
    terminate() {
      this.isCut = true;
      this.bufferedAmount = 0;
    },
  }));
  const words = 'x'.repeat(5 * 1024 * 1024);
  for (const phone of phones) sendToSocket(phone as unknown as WebSocket, { words });
  const unread = phones.reduce((sum, { bufferedAmount }) => sum + bufferedAmount, 0);
  expect(unread).toBeLessThan(260 * 1024 * 1024);
  expect(phones.filter(({ isCut }) => !isCut).length).toBeGreaterThan(40);
});
