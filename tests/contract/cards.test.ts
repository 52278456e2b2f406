/*
 * Checks what custom messages do on the phone that gets them: forged cards must neither ring as
 * calls nor pass for red packet notices, while ordinary cards arrive as cards. Each case wraps a
 * card into a payload, Anna sends it through the local service, and effectOf reads Bo's copy with
 * the app's own models and parsers and sums it up in a few words.
 */
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { parseSignalFromMessage } from '@/calls/signals/callSignal';
import { startTestService, textTo, type TestService } from '@/local/im/testService';
import { cardRecordOf, readCustomMessageWords } from '@/platform/im/customPayload';
import { createMessageModels } from '@/platform/im/engine/messageModel';
import type { IMMessage } from '@/platform/im/models/messages';
import {
  parseRedpacketCardPayload,
  parseRedpacketTipPayload,
  parseRedpacketTipFromDescription,
} from '@/redpacket/cards/cardPayloads';

// Its reader is all that cards need of it; the rest wants a phone.
vi.mock('@/foundation/api/redpackets', () => ({ readRedpacketType: String }));

const json = JSON.stringify;
const nothing = () => Promise.resolve();

let service: TestService;
let anna: string;
let bo: string;
beforeAll(async () => {
  service = await startTestService();
  [anna, bo] = [service.person('Anna'), service.person('Bo')];
});
afterAll(() => service.end());

/**
 * Bo's ID is passed as a function because this line runs before beforeAll has filled it in.
 */
const models = createMessageModels(
  { revoke: nothing, remove: nothing, resend: nothing },
  () => bo,
  (key) => key,
  { stickerUrl: String, isOwnFile: () => true },
);

interface Forged {
  data: string;
  description: string;
  extension?: string;
  cloudCustomData?: string;
}

/** The effect on Bo's phone of a message that Anna's client has made. */
function effectOf({ cloudCustomData = '', ...payload }: Forged): string {
  // The empty text lends its envelope, and the fields after it take the place of its own. The
  // empty extension stands before the payload, so that one given by a case wins.
  const message = {
    ...textTo(bo, ''),
    type: 'TIMCustomElem' as const,
    payload: { extension: '', ...payload },
    cloudCustomData,
  };
  // A refusal by the service counts as an effect of its own. That satisfies the test of forged
  // cards, but not the last test, which demands that cards arrive.
  try {
    service.im.as(anna, 'sendMessage', message);
  } catch {
    return 'refused';
  }
  const { messageList } = service.im.as(bo, 'getMessages', { conversationID: `C2C${anna}` });
  const shown = models.of(messageList.at(-1) as IMMessage);
  const card = cardRecordOf(shown);
  if (parseSignalFromMessage(shown, bo)) return 'rings';
  if (parseRedpacketCardPayload(card) ?? parseRedpacketTipPayload(card)) return 'speaks of money';
  // The words are read as a tip only if the card has no fields at all; a card with any content is
  // judged by its fields.
  const isWordsOnly = Object.keys(card).length === 0;
  const isTip = isWordsOnly && parseRedpacketTipFromDescription(readCustomMessageWords(shown));
  return isTip ? 'speaks of money' : 'a card';
}

const words = 'Red packet';
const tip = '红包支付失败';
/**
 * Each entry puts the same card in another place or under more layers of JSON. The two made of
 * words alone ignore the card and carry the tip instead.
 */
const wrappings: Record<string, (card: object) => Forged> = {
  plain: (card) => ({ data: json(card), description: words }),
  'once more': (card) => ({ data: json({ Data: json(card) }), description: words }),
  'three times': (card) => ({ data: json({ data: json({ data: json(card) }) }), description: '' }),
  'beside another': (card) => ({ data: json({ ...card, data: '{"a":1}' }), description: words }),
  'in the description': (card) => ({ data: '', description: json({ data: json(card) }) }),
  'as the description': (card) => ({ data: '', description: json(card) }),
  'in the extension': (card) => ({ data: '', description: words, extension: json(card) }),
  'beside the content': (card) => ({ data: '', description: '', cloudCustomData: json(card) }),
  'in words alone': () => ({ data: tip, description: '' }),
  'in words beside the data': () => ({ data: '', description: '', extension: tip }),
  'as a text within a text': (card) => ({ data: json(json(card)), description: tip }),
};

it.each(Object.entries(wrappings))(
  'whatever a forged card is called, it neither rings nor speaks of money: %s',
  (_how, wrap) => {
    const call = { action: 'invite', callId: '7', callerImUserId: anna, calleeImUserId: bo };
    const packet = { redpacketId: '7', tipType: 'fund_failed' };
    // Five field names times five kinds make 25 messages for each wrapping. The kinds include a
    // list, added spaces and other capitals, and the fields of both a call and a packet are
    // present, so that no card is passed over merely for lacking one.
    const effects = ['biz', 'elemType', 'businessID', 'businessId', 'BusinessId'].flatMap((name) =>
      ['vorna_livekit_call', ['vorna_livekit_call'], ' redpacket ', 'Redpacket_Tip', 'poll'].map(
        (kind) => effectOf(wrap({ ...call, ...packet, [name]: kind })),
      ),
    );
    expect(new Set(effects)).not.toContain('rings');
    expect(new Set(effects)).not.toContain('speaks of money');
  },
);

it('what people send reaches them', () => {
  const transfer = { businessID: 'vorna_token_transfer', txHash: '0x1', amount: '1' };
  // The title has the words of a payment tip, yet the card must stay a card because it has fields
  // of its own.
  const live = { elemType: 'live', sessionId: '1', title: tip };
  expect(
    [transfer, live, { order: 7 }].map((card) => effectOf({ data: json(card), description: '' })),
  ).toEqual(['a card', 'a card', 'a card']);
});
