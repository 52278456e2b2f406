import { expect, it } from 'vitest';
import { formatChatMessageTime, formatConversationListTime } from './timeFormat';

const at = (text: string) => new Date(text).getTime();

it.each([
  ['2026-12-22T00:05', '12:05 AM', '00:05'],
  ['2026-12-22T12:30', '12:30 PM', '12:30'],
  ['2026-12-22T21:40', '09:40 PM', '21:40'],
])('a message of %s', (time, english, chinese) => {
  expect(formatChatMessageTime(at(time))).toBe(english);
  expect(formatChatMessageTime(at(time), 'ZH-TW')).toBe(chinese);
});

it('a message has the time of the place where it is read', () => {
  const time = Date.UTC(2026, 11, 24, 21, 40);
  const times = ['Europe/Berlin', 'Asia/Tokyo'].map((zone) =>
    formatChatMessageTime(time, 'en', zone),
  );
  expect(times).toEqual(['10:40 PM', '06:40 AM']);
});

it.each([0, -1, NaN, Infinity])('a message of %s has no time', (time) => {
  expect([formatChatMessageTime(time), formatConversationListTime(time)]).toEqual(['', '']);
});

// 23 December 2026 is a Wednesday.
it.each([
  ['earlier today', '2026-12-23T09:05', '2026-12-23T18:00', '09:05 AM', '09:05'],
  ['yesterday', '2026-12-22T23:59', '2026-12-23T00:01', 'Tuesday', '星期二'],
  ['last Sunday', '2026-12-20T00:00', '2026-12-23T12:00', 'Sunday', '星期日'],
  ['the Saturday before', '2026-12-19T23:59', '2026-12-23T12:00', '12/19', '12/19'],
  ['the same week of last year', '2026-12-31T12:00', '2027-01-01T12:00', 'Thursday', '星期四'],
  ['last year', '2025-03-07T12:00', '2026-12-23T12:00', '03/07/2025', '2025/03/07'],
])('a conversation of %s', (_when, time, now, english, chinese) => {
  expect(formatConversationListTime(at(time), 'en', at(now))).toBe(english);
  expect(formatConversationListTime(at(time), 'zh-CN', at(now))).toBe(chinese);
});
