import { expect, it } from 'vitest';
import type { IMMessage } from '@/platform/im/models/messages';
import { buildMessageRows, type MessageRowData } from './messageRows';

const NOON = new Date(2026, 4, 8, 12).getTime() / 1000;
const MIDNIGHT = new Date(2026, 4, 9).getTime() / 1000;

/** "a+0" was written by a at noon, "a!60" was recalled, "a~60" is a line. */
const talk = (words: string, start = NOON) =>
  words.split(' ').map((word, at) => {
    const [from = '', mark = '', ...seconds] = word;
    const message = { ID: `${at}`, from, time: start + Number(seconds.join('')) };
    return { ...message, isRevoked: mark === '!', type: mark } as unknown as IMMessage;
  });
const isLine = ({ type }: IMMessage) => (type as string) === '~';
const rowsOf = (messages: IMMessage[], former: MessageRowData[] = [], isWhole = true) =>
  buildMessageRows(messages, new Map(former.map((row) => [row.message.ID, row])), isLine, isWhole);
/** "D" starts a day, "-" joins the one before it. */
const shape = (rows: MessageRowData[]) =>
  rows.map((row) => (row.startsDay ? 'D' : row.joinsPrevious ? '-' : '.')).join('');

it.each([
  ['a+0 a+300 a+601 b+602', NOON, 'D-..'],
  ['a+0 a!10 a+20', NOON, 'D..'],
  ['a+0 a~10 a+20', NOON, 'D..'],
  // A clock that went back does not join.
  ['a+60 a+0', NOON, 'D.'],
  ['a+0 a+59 a+61 a+90', MIDNIGHT - 60, 'D-D-'],
])('%s', (words, start, expected) => {
  expect(shape(rowsOf(talk(words, start)))).toBe(expected);
});

it('shows no second name while files that were sent together arrive one after the other', () => {
  const [sent, next] = talk('a+3 a+0');
  const onItsWay = { ...next, status: 'unSend' } as IMMessage;
  expect(shape(rowsOf([sent as IMMessage, onItsWay]))).toBe('D-');
});

it('begins no day for payments that have waited below newer messages since yesterday', () => {
  const [before, today, ...waiting] = talk('b+0 b+60 a+10 b+20', MIDNIGHT - 30);
  const rows = [before, { ...today, sequence: 1 }, ...waiting] as IMMessage[];
  expect(shape(rowsOf(rows))).toBe('DD..');
});

it('keeps every row that did not change', () => {
  const messages = talk('a+0 a+10 b+20');
  const before = rowsOf(messages);
  const after = rowsOf(
    [...messages, ...talk('b+30').map((one) => ({ ...one, ID: 'new' }))],
    before,
  );
  expect(after.map((row) => before.includes(row))).toEqual([true, true, false, false]);
});

it('changes no row when older messages come above it', () => {
  const messages = talk('a+0 a+10 a+20 b+30');
  const before = rowsOf(messages.slice(1), [], false);
  expect(shape(before)).toBe('-.');
  const after = rowsOf(messages, before);
  expect(shape(after)).toBe('D--.');
  before.forEach((row, at) => expect(after[at + 2]).toBe(row));
});
