import { expect, it } from 'vitest';
import {
  clearGreetingSent,
  greetingMessageID,
  isGreetingSent,
  markGreetingSent,
} from './greetingRecords';

it('a greeting that is tried again after a restart is the same message, and a new friendship greets anew', async () => {
  const first = await greetingMessageID('ann', 'bo', 'intro');
  expect(await isGreetingSent('ann', 'bo', 'intro')).toBe(false);
  expect(await greetingMessageID('ann', 'bo', 'intro')).toBe(first);
  expect(await greetingMessageID('ann', 'bo', 'accepted')).not.toBe(first);
  await markGreetingSent('ann', 'bo', 'intro');
  expect(await isGreetingSent('ann', 'bo', 'intro')).toBe(true);
  await clearGreetingSent('ann', 'bo', 'intro');
  await new Promise((resolve) => setTimeout(resolve, 2));
  expect(await greetingMessageID('ann', 'bo', 'intro')).not.toBe(first);
});
