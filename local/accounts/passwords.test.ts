import { expect, it } from 'vitest';
import { hashPassword } from './passwords';

it('whoever tries many passwords at once keeps nobody else waiting', async () => {
  const done: string[] = [];
  const tries = Array.from({ length: 30 }, () =>
    hashPassword('guess', 'pest').then(
      () => done.push('pest'),
      () => 'refused',
    ),
  );
  await hashPassword('three-blue-boats', 'ida').then(() => done.push('ida'));
  expect(done.length).toBeLessThan(8);
  expect((await Promise.all(tries)).filter((one) => one === 'refused')).toHaveLength(8);
});
