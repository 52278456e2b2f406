/*
 * Checks how custom messages are read: fields gathered from the several forms a message can take,
 * the card found in the data or in the fields that stand in for it, and the words chosen for
 * display. Most cases are table rows that pair an input with its expected outcome.
 */
import { describe, expect, it } from 'vitest';
import {
  cardRecordOf,
  getRawCustomElemPayload,
  parseCustomElemDataJson,
  readCustomMessageDescription,
  resolveCustomElementDisplayData,
} from './customPayload';

const json = JSON.stringify;

describe('a custom message', () => {
  it('reads the same from every form, the nearest one first', () => {
    // Each field is settled by itself: `description` is the payload's own, `data` comes from
    // `getMessage`, and `extension` from `getMessageContent`, past a null one and one that belongs
    // to a text element. `other` is not carried over.
    const message = {
      payload: { data: '', description: '[Custom Message]', other: 1 },
      getMessage: () => ({ payload: { data: 'from the record', extension: null } }),
      _message: {
        payload: { description: 'hidden' },
        messageBody: [
          { MsgType: 'TIMTextElem', MsgContent: { extension: 'a text has none' } },
          { MsgType: 'TIMCustomElem', MsgContent: { Data: 'from the service' } },
        ],
      },
      getMessageContent: () => ({ custom: json({ extension: 'from the display' }) }),
    };
    expect(getRawCustomElemPayload(message)).toEqual({
      data: 'from the record',
      description: '[Custom Message]',
      Data: 'from the service',
      extension: 'from the display',
    });
    expect(getRawCustomElemPayload(undefined)).toEqual({});
  });

  // A record that holds nothing but another record under `data` or `Data` is opened, but not one
  // with `businessID` beside it. JSON text in another field, such as `b`, stays text. An array or
  // broken JSON gives null.
  it.each([
    [{ data: ' ', Data: json({ a: 1 }) }, { a: 1 }],
    [{ data: json({ Data: json({ b: json({ c: 1 }) }) }) }, { b: json({ c: 1 }) }],
    [{ data: json({ data: 'plain', d: 1 }) }, { data: 'plain', d: 1 }],
    [{ data: json({ data: { elemType: 'redpacket' } }) }, { elemType: 'redpacket' }],
    [{ data: json({ businessID: 'x', data: { e: 1 } }) }, { businessID: 'x', data: { e: 1 } }],
    [{ data: '[1]' }, null],
    [{ data: '{broken' }, null],
  ])('the card in %j', (payload, card) => {
    expect(parseCustomElemDataJson(payload)).toEqual(card);
  });

  it.each([
    ['extension', { payload: { data: '', extension: json({ elemType: 'redpacket' }) } }],
    ['description', { payload: { description: json({ elemType: 'redpacket' }) } }],
    ['cloudCustomData', { payload: {}, cloudCustomData: json({ elemType: 'redpacket' }) }],
  ])('has its card in its %s where the data is empty', (_place, message) => {
    expect(cardRecordOf({ type: 'TIMCustomElem', ...message })).toEqual({ elemType: 'redpacket' });
    // Texts carry quotes and the like there.
    expect(cardRecordOf({ type: 'TIMTextElem', ...message })).toEqual({});
  });

  // The last two columns are the description and the text shown. Stock words for a custom message,
  // English or Chinese, do not count as a description; `text` serves only for display.
  it.each([
    ['its description', { description: ' Invoice ' }, {}, 'Invoice', 'Invoice'],
    ['the display text', { description: '自定义消息' }, { custom: 'Paid' }, 'Paid', 'Paid'],
    ['any words at all', { desc: 'Custom message' }, { text: 'Hi' }, '', 'Hi'],
    ['nothing', {}, { custom: '[自定义消息]' }, '', '[Custom Message]'],
  ])('is described by %s', (_by, payload, content, description, shown) => {
    const message = { payload, getMessageContent: () => content };
    expect(readCustomMessageDescription(message)).toBe(description);
    expect(resolveCustomElementDisplayData(message)).toBe(shown);
  });
});
