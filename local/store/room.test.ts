import { expect, it } from 'vitest';
import { createRoom } from './room';

const MB = 1024 * 1024;

it('somebody who writes without end leaves as much room to the others', () => {
  const disk = { free: 300 * MB };
  const room = createRoom('/', () => disk.free);
  const write = (user: string, size: number) => {
    room.take(user, size);
    disk.free -= size;
  };
  expect(() => {
    for (;;) write('mallory', MB);
  }).toThrow(expect.objectContaining({ code: 'ENOSPC' }));
  expect(disk.free).toBeGreaterThanOrEqual(150 * MB);
  write('maya', 20 * MB);
  disk.free = 0;
  write('leo', 1000);
});
