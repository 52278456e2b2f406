import { expect, it } from 'vitest';
import { groupTipLine } from './groupTipLine';

const ann = { userID: 'u1', nick: 'Ann', nameCard: '' };
const bo = { userID: 'bo', nick: '', nameCard: 'Bo $& Co' };
const notice = (content: string) => JSON.stringify({ version: 1, content });

it.each([
  ['u1 invited bo', 'Ann invited Bo $& Co'],
  ['u1：u12 took about u1', 'Ann：u12 took about Ann'],
  ['Ann changed the notice to {not json}', 'Ann changed the notice to {not json}'],
  [`Ann changed it to ${notice('Bring\n water')}`, 'Ann changed it to「Bring water」'],
  [`Ann: ${notice('x'.repeat(40))}`, `Ann:「${'x'.repeat(32)}...」`],
  [notice('Water'), 'Water'],
  [`Ann cleared it ${notice('')}`, 'Ann cleared it'],
])('"%s" reads "%s"', (text, line) => {
  expect(groupTipLine({ text, opMember: ann, memberList: [bo] })).toBe(line);
});
