import { useTexts, type Translate } from '@/foundation/i18n/texts';
import { myId } from '@/foundation/session/perAccount';
import { TYPES } from '@/platform/im/constants';
import { messageAbstract } from '@/platform/im/engine/messageText';
import type { ChatMessage } from '@/platform/im/models/messageModels';
import type { GroupTipPayload } from '@/platform/im/models/payloads';
import {
  noActions,
  type Previewed,
  type ElementProps,
  type MessageKind,
} from '@/chat/kinds/messageKind';
import { ChatLine } from './ChatLine';
import { groupTipLine } from './groupTipLine';

type LineType = (typeof TYPES)['MSG_GRP_TIP' | 'MSG_GRP_SYS_NOTICE'];

const wordsOf = (message: Previewed<LineType>, t: Translate) =>
  messageAbstract(message, (key) => t(key as 'Chat.YOU'), myId());

const lineOf = (message: ChatMessage<LineType>, t: Translate) =>
  groupTipLine({ ...message.getMessageContent(), text: wordsOf(message, t) });

function GroupTipWithDisplayName({ message }: ElementProps<LineType>) {
  const t = useTexts();
  return <ChatLine>{lineOf(message, t)}</ChatLine>;
}

/** Removed members read this in the composer's place. */
const isOwnRemoval = ({ operationType, userIDList }: GroupTipPayload) =>
  operationType === TYPES.GRP_TIP_MBR_KICKED_OUT && userIDList.includes(myId() ?? '');

export const groupTipKind: MessageKind<typeof TYPES.MSG_GRP_TIP> = {
  placement: ({ payload }) => (isOwnRemoval(payload) ? 'hidden' : 'line'),
  Element: GroupTipWithDisplayName,
  preview: wordsOf,
  actions: noActions,
};

export const groupNoticeKind: MessageKind<typeof TYPES.MSG_GRP_SYS_NOTICE> = {
  placement: 'line',
  Element: GroupTipWithDisplayName,
  preview: (_message, t) => t('preview.system'),
  actions: noActions,
};
