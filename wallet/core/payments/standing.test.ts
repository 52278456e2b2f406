/*
 * Runs tables of cases through the functions that move a payment from state to state, decide
 * whether it may go out unasked, and read older records. The states at the top serve as inputs and
 * as expected results, so their values have to agree with those in the events. Results are
 * compared with toEqual, which ignores keys that are undefined, such as the `request` and
 * `wasUnsure` that nextStanding may return.
 */
import { expect, it } from 'vitest';
import { LATE_PAYMENT_MS } from '@/wallet/core/handoff/handoff';
import {
  needsNoConfirmation,
  isUnsure,
  nextStanding,
  readEarlierStanding,
  type Ended,
  type PaymentEvent,
  type Standing,
} from './standing';

const noted: Standing = { step: 'noted' };
const asked: Standing = { step: 'asked', others: [] };
const left: Standing = { ...asked, isLeft: true };
const signed: Standing = { step: 'signed', signedTx: '0xs', wantedAt: 5 };
const sent: Standing = { step: 'sent', txHash: '0xh' };

/**
 * With notedAt 0, `at` is also the payment's age: LATE_PAYMENT_MS + 1 is the first millisecond
 * that is too late, as the limit itself still counts.
 */
const signs = (at: number): PaymentEvent => ({ type: 'signed', signedTx: '0xs', at, notedAt: 0 });
const sends: PaymentEvent = { type: 'sent', txHash: '0xh' };
const ended = (by: Ended['by']) => ({ step: 'ended', by });

it.each<[string, Standing, PaymentEvent, Standing | ReturnType<typeof ended>]>([
  ['a wallet gets it', noted, { type: 'asked' }, asked],
  ['its request has a name', left, { type: 'asked', request: '7' }, { ...left, request: '7' }],
  ['left before a wallet was asked', noted, { type: 'left' }, ended('leaving')],
  ['left while the wallet has it', asked, { type: 'left' }, left],
  ['the wallet refuses', left, { type: 'refused' }, ended('refusal')],
  ['a key on the phone signs', noted, signs(5), signed],
  ['signed in time', { ...asked, isTold: true }, signs(5), { ...signed, wasUnsure: true }],
  ['signed too late', asked, signs(LATE_PAYMENT_MS + 1), ended('lateSignature')],
  ['signed after its payer had left', left, signs(5), ended('lateSignature')],
  ['sent by the wallet, however late', left, sends, sent],
  ['its payer reads that nobody knows', asked, { type: 'told' }, { ...asked, isTold: true }],
  ['an equal payment', asked, { type: 'otherSent', txHash: '0xo' }, { ...asked, others: ['0xo'] }],
  ['left once it is signed', signed, { type: 'left' }, signed],
  ['a second answer', signed, sends, signed],
  ['its payer still wants it', signed, { type: 'wanted', at: 9 }, { ...signed, wantedAt: 9 }],
  ['its payer has changed their mind', signed, { type: 'unwanted' }, ended('word')],
  ['what is sent is paid', sent, { type: 'unwanted' }, sent],
])('%s', (_what, before, event, after) => expect(nextStanding(before, event)).toEqual(after));

// wantedAt is 5, so 5 + LATE_PAYMENT_MS is exactly at the limit and passes; one millisecond more
// fails, except for `sent`, where time plays no part.
it.each([
  [signed, 5 + LATE_PAYMENT_MS, true],
  [signed, 6 + LATE_PAYMENT_MS, false],
  [sent, 6 + LATE_PAYMENT_MS, true],
  [asked, 5, false],
])('%o goes out by itself at %i: %s', (now, at, does) => {
  expect(needsNoConfirmation(now, at)).toBe(does);
});

// The last column is what isUnsure returns. Empty fields leave open whether a wallet was asked, so
// they read as unsure; isGivenUp without isAsked reads as already told.
it.each([
  ['before its wallet was asked, or after', {}, asked, true],
  ['with its wallet', { isAsked: true, request: '7' }, { ...asked, request: '7' }, true],
  ['left before its wallet was asked', { isGivenUp: true }, { ...left, isTold: true }, false],
  ['left with its wallet', { isAsked: true, isGivenUp: true }, left, true],
  ['read of', { isAsked: true, isTold: true }, { ...asked, isTold: true }, false],
  ['signed', { signedTx: '0xs', isAsked: true }, signed, false],
  ['sent by its wallet', { signedTx: '0xs', txHash: '0xh' }, sent, false],
])('reads what earlier versions have noted %s', (_when, fields, expected, isOpen) => {
  // createdAt becomes wantedAt when only a signature was stored, hence the 5 in `signed`.
  const read = readEarlierStanding({ createdAt: 5, ...fields });
  expect(read).toEqual(expected);
  expect(read && isUnsure(read)).toBe(isOpen);
});
