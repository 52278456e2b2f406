import { myId } from '@/foundation/session/perAccount';
import type { TYPES } from '@/platform/im/constants';
import { messageAbstract } from '@/platform/im/engine/messageText';
import { noActions, type ElementProps, type MessageKind } from '../messageKind';
import { ChatLine } from './ChatLine';
import { groupTipLine } from './groupTipLine';

type LineType = (typeof TYPES)['MSG_GRP_TIP' | 'MSG_GRP_SYS_NOTICE'];

const GroupTipWithDisplayName = ({ message }: ElementProps<LineType>) => (
  <ChatLine>{groupTipLine(message.getMessageContent())}</ChatLine>
);

export const groupTipKind: MessageKind<typeof TYPES.MSG_GRP_TIP> = {
  placement: 'line',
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
