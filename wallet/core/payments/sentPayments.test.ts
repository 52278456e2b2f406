import { expect, it } from 'vitest';
import { noteAllSeen, noteDoubted, noteSent, unseenPayments } from './sentPayments';

it('a look at the payments of one wallet tells nothing of those of another', () => {
  noteSent({ state: 'a', from: '0xAA', amount: '1 HBR' });
  noteDoubted(['a']);
  noteAllSeen('0xbb');
  expect(unseenPayments()).toHaveLength(1);
  noteAllSeen('0xaa');
  expect(unseenPayments()).toEqual([]);
});
