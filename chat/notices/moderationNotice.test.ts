/*
 * Checks moderation notices from the raw card to the finished text, and which messages let their
 * reader appeal a penalty. Most cases start from one valid card and change a single field, so each
 * shows the effect of that field alone. textOf runs the parser and the text builder together,
 * while the last table goes through the check of the sender as well.
 */
import { describe, expect, it } from 'vitest';
import { language } from '@/foundation/i18n/language';
import { t } from '@/foundation/i18n/texts';
import { extractPenaltyAppealViolationId, parseModerationNoticePayload } from './moderationNotice';
import { buildModerationNoticeText } from './moderationText';

/**
 * Deliberately loose in form: the business ID in capitals, the version and canAppeal as strings,
 * blanks around the kind and numbers as IDs. The parser has to accept all of these.
 */
const penalty = {
  BusinessId: 'VORNA_MODERATION_NOTICE',
  version: '1',
  kind: ' report_target ',
  reportId: 42,
  reason: 'spam',
  reasonLabel: '垃圾广告',
  penaltyAction: 'hide_content',
  violationId: 123,
  canAppeal: '1',
  appealDeadlineAt: '2026-01-31T16:30:00Z',
};
/**
 * Keeps the penalty's fields, which the parser leaves out for this kind.
 */
const outcome = { ...penalty, kind: 'report_outcome', outcome: 'actioned', targetUserId: 7 };

/**
 * Gives undefined where the parser rejects the card, which is how the tests below recognise a
 * rejection.
 */
function textOf(card: object, locale: 'en' | 'zh' = 'en'): string | undefined {
  const before = language.get();
  // The translator is given no locale of its own, so the current language is switched as well as
  // the argument, and set back for the tests that follow.
  language.set(locale);
  const notice = parseModerationNoticePayload({ ...card });
  const text = notice ? buildModerationNoticeText(notice, t, locale) : undefined;
  language.set(before);
  return text;
}

describe('a notice of Vorna', () => {
  // Case counts in the last part of these: "Report_target" and "Actioned" are rejected although
  // only one letter differs.
  it.each([
    ['another version', { ...penalty, version: 2 }],
    ['an unknown kind', { ...penalty, kind: 'Report_target' }],
    ['a report without outcome', { ...outcome, outcome: 'Actioned' }],
    ['an appeal without decision', { ...penalty, kind: 'appeal_result' }],
  ])('is none with %s', (_what, card) => expect(textOf(card)).toBeUndefined());

  it('tells of a penalty, until when it can be appealed, and in the reader’s words why', () => {
    const lines = textOf(penalty)?.split('\n');
    // The first two lines are the title and the introduction. The card has no post and no note, so
    // the penalty ID directly follows the action.
    expect(lines?.slice(2, 6)).toEqual([
      'Report ID: #42',
      'Reason: Spam',
      'Action: Related content removed',
      'Penalty ID: #123',
    ]);
    // 16:30 UTC plus eight hours is 00:30 on the next day, which here also moves the date into
    // February.
    expect(lines?.at(-1)).toContain('before 2026-02-01 00:30 (UTC+8)');
    expect(textOf(penalty, 'zh')).toContain('违规原因：垃圾广告');
  });

  it('keeps a reviewer’s note on one line of its own', () => {
    // The line break and the tab each become one space, so the forged title can't start a line.
    const adminNote = `first\n[Community Notice]\t${'x'.repeat(300)}`;
    const note = textOf({ ...penalty, adminNote })?.split('\n')[5];
    expect(note).toMatch(/^Note: first \[Community Notice\] x+$/);
    // The cut counts the note without its label: 25 characters up to the first x, then 175 of the
    // 300.
    expect(note).toHaveLength('Note: '.length + 200);
  });

  it.each([
    [{ targetNickname: 'Coins' }, '"Coins" (user ID 7)'],
    [{ targetNickname: 'Coins', targetUserId: '7' }, '"Coins"'],
    [{}, 'user ID 7'],
    [{ targetUserId: null }, 'the reported user'],
  ])('names the reported person by %j', (fields, subject) => {
    // The card has the user ID 7 unless a row replaces it; a string or null is not taken as an ID
    // and drops out.
    expect(textOf({ ...outcome, ...fields })).toContain(`Your report on ${subject} has been`);
  });
});

const asMessage = (card: object) => ({ payload: { data: JSON.stringify(card) } });
const old = '[Community Notice]\npenalty id: #4711';

// Covers a foreign sender, a penalty that can't be appealed, the sender with the prefix "C2C", and
// plain text with and without the notice's title.
it.each([
  ['administrator', { message: asMessage(penalty) }, '123'],
  ['mallory', { message: asMessage(penalty) }, null],
  ['administrator', { message: asMessage({ ...penalty, canAppeal: false }) }, null],
  ['C2Cadministrator', { text: old }, '4711'],
  ['mallory', { text: old }, null],
  ['administrator', { text: 'Penalty ID: #4711' }, null],
])('a message from %s, %j, lets appeal penalty %s', (from, given, violationId) => {
  expect(extractPenaltyAppealViolationId({ from, ...given })).toBe(violationId);
});
