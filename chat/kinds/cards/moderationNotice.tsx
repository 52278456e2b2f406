import type { TextKey } from '@/foundation/i18n/texts';
import { readCustomElemString } from '../customPayload';
import { businessIdOf } from '../interactionNotice';
import { CardWords } from './CardWords';
import type { CardKind } from './cardKind';
import type { UnknownRecord } from '@/foundation/api/records';

type NoticeKey = Extract<TextKey, `preview.${string}`>;

const NOTICES = new Map<string, NoticeKey>([
  ['report_outcome', 'preview.reportOutcome'],
  ['report_target', 'preview.reportTarget'],
  ['appeal_result', 'preview.appealResult'],
]);

function readNotice(card: UnknownRecord): NoticeKey | null {
  if (businessIdOf(card) !== 'vorna_moderation_notice' || Number(card.version) !== 1) return null;
  const kind = readCustomElemString(card, 'kind');
  if (kind === 'report_outcome' && !/^(actioned|dismissed)$/.test(String(card.outcome)))
    return null;
  if (kind === 'appeal_result' && !/^(approved|rejected)$/.test(String(card.decision))) return null;
  return NOTICES.get(kind) ?? null;
}

export const moderationNotice: CardKind<NoticeKey> = {
  read: readNotice,
  isFromVornaOnly: true,
  placement: 'bubble',
  Element: CardWords,
  preview: (key, t) => t(key),
};
