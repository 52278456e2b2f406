import type { UnknownRecord } from '@/foundation/api/records';
import type { TextKey } from '@/foundation/i18n/texts';
import { businessIdOf, elemTypeOf } from '@/platform/im/customPayload';
import { CardWords } from './CardWords';
import { cardFinder, type CardFinder, type CardKind } from './cardKind';

type PlainKey = Extract<TextKey, `preview.${string}`>;

export const isElement = (name: string) => (record: UnknownRecord) => elemTypeOf(record) === name;
export const isBusiness = (id: string) => (record: UnknownRecord) => businessIdOf(record) === id;

/** Until its folder provides the card itself, a message of this kind shows a name and its own description. */
export const awaitedCard = (
  isCard: (record: UnknownRecord) => boolean,
  name: PlainKey,
  rules: Partial<Pick<CardKind<UnknownRecord>, 'isFromVornaOnly' | 'placement'>> = {},
): CardFinder =>
  cardFinder<UnknownRecord>({
    placement: 'bubble',
    ...rules,
    read: (record) => (isCard(record) ? record : null),
    Element: CardWords,
    preview: (_card, t) => t(name),
  });
