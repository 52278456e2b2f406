import { callRecord } from './callRecord';
import { awaitedCard, isBusiness, isElement } from './awaitedCard';
import {
  cardFinder,
  cardRecordOf,
  type CardFinder,
  type CardKind,
  type CardMessage,
  type FoundCard,
} from './cardKind';
import { groupAnnouncement } from './groupAnnouncement';
import { interactionNotice } from './interactionNotice';
import { moderationNotice } from './moderationNotice';

/** Every card that a custom message can hold; the first that knows the record has it. */
const cards = {
  moderationNotice: cardFinder(moderationNotice),
  interactionNotice: cardFinder(interactionNotice),
  walletReceipt: awaitedCard(isBusiness('vorna_wallet_receive'), 'preview.receiveNotice'),
  live: awaitedCard(isElement('live'), 'preview.system'),
  replay: awaitedCard(isElement('replay'), 'preview.system'),
  groupAnnouncement: cardFinder(groupAnnouncement),
  redpacketSettlement: awaitedCard(
    isBusiness('vorna_redpacket_settlement'),
    'preview.redpacketNotice',
  ),
  redpacketTip: awaitedCard(isElement('redpacket_tip'), 'preview.redpacketNotice'),
  redpacket: awaitedCard(isElement('redpacket'), 'preview.redpacket'),
  transfer: awaitedCard(isBusiness('vorna_token_transfer'), 'preview.transfer'),
  // The last one: it goes by words that any card may hold.
  call: cardFinder(callRecord),
} satisfies Record<string, CardFinder>;

/** The cards whose rooms lie above the chat. */
export type CardFromAbove =
  'redpacketSettlement' | 'redpacketTip' | 'redpacket' | 'transfer' | 'call';

const table: Record<keyof typeof cards, CardFinder> = cards;

/** A room that lies above the chat brings its card; called once, while the app starts. */
export function provideCard<Card>(name: CardFromAbove, kind: CardKind<Card>): void {
  table[name] = cardFinder(kind);
}

/** The card in a custom message; undefined when nothing here knows it. */
export function findCard(message: CardMessage): FoundCard | undefined {
  const record = cardRecordOf(message);
  for (const find of Object.values(table)) {
    const card = find(record, message);
    if (card) return card;
  }
  return undefined;
}
