import { expect, it } from 'vitest';
import { createDiskQuota, KEPT_FREE } from './diskQuota';

const MB = 1024 * 1024;

it('whoever fills the disk with words, alone or with hundreds of others, leaves people room to chat', () => {
  const disk = { free: KEPT_FREE + 200 * MB };
  const room = createDiskQuota('/', () => disk.free);
  const write = (user: string, size: number) => {
    room.take(user, size);
    disk.free -= size;
  };
  const flood = (user: string, size: number) => {
    expect(() => {
      for (;;) write(user, size);
    }).toThrow(expect.objectContaining({ code: 'ENOSPC' }));
  };
  write('maya', 20 * MB);
  flood('mallory', MB);
  for (let at = 0; at < 500; at += 1) flood(`puppet ${at}`, 10_000);
  expect(disk.free).toBeGreaterThan(KEPT_FREE / 4);
  for (let at = 0; at < 100; at += 1) write('maya', 100);
});
