import { expect, it } from 'vitest';
import { createMadeOnce } from './madeOnce';

it('makes what is repeated after a broken line once, however busy all others are meanwhile', () => {
  const madeOnce = createMadeOnce();
  let gifts = 0;
  const give = () => madeOnce('ida', 'gift', () => (gifts += 1));
  give();
  for (let at = 0; at < 20_000; at += 1) madeOnce(`viewer ${at % 200}`, `like ${at}`, () => null);
  give();
  expect(gifts).toBe(1);
});
