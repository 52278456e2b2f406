import type { TYPES } from '@/platform/im/constants';
import { businessIdOf, cardRecordOf } from '@/platform/im/customPayload';
import { usualActions, type ElementProps, type MessageKind } from '@/chat/kinds/messageKind';
import type { CardMessage, FoundCard } from './cardKind';
import { findCard } from './cardTable';
import { CardWords } from './CardWords';

type CustomType = typeof TYPES.MSG_CUSTOM;

/** Reading a card takes some parsing, and every draw asks for it. */
const found = new WeakMap<object, FoundCard | 'none'>();

function cardIn(message: CardMessage): FoundCard | undefined {
  const known = found.get(message);
  if (known) return known === 'none' ? undefined : known;
  const card = findCard(message);
  found.set(message, card ?? 'none');
  return card;
}

const CallAwareCustomElement = (props: ElementProps<CustomType>) =>
  cardIn(props.message)?.draw(props) ?? <CardWords {...props} />;

export const customKind: MessageKind<CustomType> = {
  placement: (message) => cardIn(message)?.placement(message) ?? 'bubble',
  Element: CallAwareCustomElement,
  preview: (message, t) => {
    // Signals of a call: the service words them itself.
    if (businessIdOf(cardRecordOf(message)).trim() === '1') return '';
    return cardIn(message)?.preview(t) ?? t('preview.system');
  },
  actions: (message) => cardIn(message)?.actions(message) ?? usualActions(),
};
