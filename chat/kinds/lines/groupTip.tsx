import { myId } from '@/foundation/session/perAccount';
import { TYPES } from '@/platform/im/constants';
import { messageAbstract } from '@/platform/im/engine/messageText';
import type { GroupTipPayload } from '@/platform/im/models/payloads';
import { noActions, type ElementProps, type MessageKind } from '../messageKind';
import { ChatLine } from './ChatLine';
import { groupTipLine } from './groupTipLine';

type LineType = (typeof TYPES)['MSG_GRP_TIP' | 'MSG_GRP_SYS_NOTICE'];

const GroupTipWithDisplayName = ({ message }: ElementProps<LineType>) => (
  <ChatLine>{groupTipLine(message.getMessageContent())}</ChatLine>
);

/** Whoever was removed reads it where they would write. */
const isOwnRemoval = ({ operationType, userIDList }: GroupTipPayload) =>
  operationType === TYPES.GRP_TIP_MBR_KICKED_OUT && userIDList.includes(myId() ?? '');

export const groupTipKind: MessageKind<typeof TYPES.MSG_GRP_TIP> = {
  placement: ({ payload }) => (isOwnRemoval(payload) ? 'hidden' : 'line'),
  Element: GroupTipWithDisplayName,
  preview: (message, t) => messageAbstract(message, (key) => t(key as 'Chat.YOU'), myId()),
  actions: noActions,
};

export const groupNoticeKind: MessageKind<typeof TYPES.MSG_GRP_SYS_NOTICE> = {
  placement: 'line',
  Element: GroupTipWithDisplayName,
  preview: (_message, t) => t('preview.system'),
  actions: noActions,
};
