import type { ComponentType, ReactNode } from 'react';
import type { UnknownRecord } from '@/foundation/api/records';
import type { Translate } from '@/foundation/i18n/texts';
import { isSystemImAccount } from '@/foundation/ui/people/systemAccount';
import type { TYPES } from '@/platform/im/constants';
import type { IMMessage } from '@/platform/im/models/messages';
import {
  officialActions,
  usualActions,
  type ElementProps,
  type MessageAction,
  type Placement,
  type Previewed,
} from '@/chat/kinds/messageKind';

type CustomType = typeof TYPES.MSG_CUSTOM;
export type CustomMessage = IMMessage<CustomType>;
export type CardMessage = Previewed<CustomType>;

export interface CardProps<Card> extends ElementProps<CustomType> {
  card: Card;
}

/** A kind of custom message, told by the JSON that it carries. */
export interface CardKind<Card> {
  /** The card in this record, or null when it is another one. The message helps where the record is not enough. */
  read(record: UnknownRecord, message: CardMessage): Card | null;
  /** Anybody's client can send any card: this one counts only from Vorna's own account. */
  isFromVornaOnly?: boolean;
  placement: Placement | ((card: Card, message: CustomMessage) => Placement);
  Element: ComponentType<CardProps<Card>>;
  preview(card: Card, t: Translate): string;
  /** The menu of the card; the usual actions when left out. */
  actions?(card: Card, message: CustomMessage): readonly MessageAction[];
}

/** A card that was found in a message, with everything its kind knows about it. */
export interface FoundCard {
  placement(message: CustomMessage): Placement;
  draw(props: ElementProps<CustomType>): ReactNode;
  preview(t: Translate): string;
  actions(message: CustomMessage): readonly MessageAction[];
}

export type CardFinder = (record: UnknownRecord, message: CardMessage) => FoundCard | undefined;

/** Other clients can send anything: a card that breaks its reader counts as none. */
function readCard<Card>({ read }: CardKind<Card>, record: UnknownRecord, message: CardMessage) {
  try {
    return read(record, message);
  } catch (error) {
    console.warn('[chat] unreadable card', String(error));
    return null;
  }
}

/** Closes over the card's own type, so that kinds with different cards fit into one table. */
export function cardFinder<Card>(kind: CardKind<Card>): CardFinder {
  const { Element, placement, actions } = kind;
  const given = kind.isFromVornaOnly ? officialActions : usualActions;
  return (record, message) => {
    if (kind.isFromVornaOnly && !isSystemImAccount(message.from)) return undefined;
    const card = readCard(kind, record, message);
    if (card === null) return undefined;
    return {
      placement: (shown) => (typeof placement === 'function' ? placement(card, shown) : placement),
      draw: (props) => <Element {...props} card={card} />,
      preview: (t) => kind.preview(card, t),
      actions: (shown) => actions?.(card, shown) ?? given(),
    };
  };
}
