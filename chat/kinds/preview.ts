import { isRecord, type UnknownRecord } from '@/foundation/api/records';
import type { TextKey, Translate } from '@/foundation/i18n/texts';
import { isSystemImAccount } from '@/foundation/ui/systemAccount';
import { TYPES } from '@/platform/im/constants';
import type { LastMessage } from '@/platform/im/models';
import { parseJsonRecord, readCustomElemString } from './customPayload';
import { buildIxNoticeText, businessIdOf, parseIxNoticePayload } from './interactionNotice';

type Previewed = Pick<
  LastMessage,
  'type' | 'payload' | 'messageForShow' | 'isRevoked' | 'fromAccount'
>;

type PreviewKey = Extract<TextKey, `preview.${string}`>;

const LABELS: Partial<Record<LastMessage['type'], PreviewKey>> = {
  [TYPES.MSG_IMAGE]: 'preview.image',
  [TYPES.MSG_FILE]: 'preview.file',
  [TYPES.MSG_AUDIO]: 'preview.voice',
  [TYPES.MSG_VIDEO]: 'preview.video',
  [TYPES.MSG_LOCATION]: 'preview.location',
  [TYPES.MSG_FACE]: 'preview.sticker',
  [TYPES.MSG_MERGER]: 'preview.history',
  [TYPES.MSG_GRP_SYS_NOTICE]: 'preview.system',
};

const CARDS = new Map<string, PreviewKey>([
  ['vorna_token_transfer', 'preview.transfer'],
  ['vorna_wallet_receive', 'preview.receiveNotice'],
  ['vorna_redpacket_settlement', 'preview.redpacketNotice'],
]);

const PENALTY_NOTICES = new Map<string, PreviewKey>([
  ['report_outcome', 'preview.reportOutcome'],
  ['report_target', 'preview.reportTarget'],
  ['appeal_result', 'preview.appealResult'],
]);

/** Cards come as a record or as JSON text, wrapped in "data" up to three times. */
function readCard(payload: unknown): UnknownRecord | undefined {
  const read = (value: unknown) => (isRecord(value) ? value : parseJsonRecord(value));
  let card = read(payload);
  for (let depth = 0; card && depth < 3; depth += 1) {
    const inner = read(card.data) ?? read(card.Data);
    if (!inner) break;
    card = inner;
  }
  return card;
}

function penaltyNotice(card: UnknownRecord): PreviewKey | undefined {
  if (businessIdOf(card) !== 'vorna_moderation_notice' || Number(card.version) !== 1) return;
  const kind = readCustomElemString(card, 'kind');
  if (kind === 'report_outcome' && !/^(actioned|dismissed)$/.test(String(card.outcome))) return;
  if (kind === 'appeal_result' && !/^(approved|rejected)$/.test(String(card.decision))) return;
  return PENALTY_NOTICES.get(kind);
}

function cardLabel({ payload, fromAccount }: Previewed, t: Translate): string | undefined {
  const card = readCard(payload);
  if (!card) return t('preview.system');
  // Anybody's client could write one; only Vorna's own account speaks for Vorna.
  const penalty = isSystemImAccount(fromAccount) ? penaltyNotice(card) : undefined;
  if (penalty) return t(penalty);
  const notice = parseIxNoticePayload(card);
  if (notice) return buildIxNoticeText(notice, t);
  const element = readCustomElemString(card, 'elemType').toLowerCase();
  if (element === 'redpacket') return t('preview.redpacket');
  if (element === 'redpacket_tip') return t('preview.redpacketNotice');
  const business = businessIdOf(card).trim();
  // Call signals have their own wording.
  if (business === '1') return undefined;
  return t(CARDS.get(business) ?? 'preview.system');
}

const LAST_TOKEN = /\[[^\]]+\]$/;

/** The sender's name in front of the engine's own wording, which the label replaces. */
function withoutWording(rawText: string, messageForShow: string): string {
  const text = rawText.trimEnd();
  const wording = messageForShow.trim();
  if (wording && text.endsWith(wording)) return text.slice(0, -wording.length);
  const token = LAST_TOKEN.exec(text);
  if (token) return text.slice(0, token.index);
  return text.slice(0, Math.max(text.lastIndexOf(':'), text.lastIndexOf('：')) + 1);
}

interface PreviewRequest {
  /** The engine's preview of the conversation, in groups with the sender's name in front. */
  rawText: string;
  lastMessage: Previewed | undefined;
  hasDraft?: boolean;
}

/** The second line of a conversation's row. */
export function formatConversationLastMessagePreview(
  { rawText, lastMessage, hasDraft = false }: PreviewRequest,
  t: Translate,
): string {
  if (!lastMessage || hasDraft || lastMessage.isRevoked) return rawText;
  const key = LABELS[lastMessage.type];
  const label = lastMessage.type === TYPES.MSG_CUSTOM ? cardLabel(lastMessage, t) : key && t(key);
  if (!label) return rawText;
  const sender = withoutWording(rawText, lastMessage.messageForShow);
  return /[:：]$/.test(sender) ? `${sender} ${label}` : sender + label;
}
