import { expect, it } from 'vitest';
import { hashPassword, isPassword } from './passwords';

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

it('whoever has an account signs in while somebody invents callers without end', async () => {
  const hash = await hashPassword('three-blue-boats');
  let done = 0;
  const tries = Array.from({ length: 400 }, (_, at) =>
    hashPassword('guess', `pest ${at}`, false).then(
      () => (done += 1),
      () => 'refused',
    ),
  );
  expect(await isPassword('three-blue-boats', hash, 'ida')).toBe(true);
  expect(done).toBeLessThan(8);
  await Promise.all(tries);
});
