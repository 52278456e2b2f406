import type { TextTable } from './table';

/** Around the messages of an open chat. */
export const messageListTexts = {
  'messageList.today': ['Today', '今天'],
  'messageList.yesterday': ['Yesterday', '昨天'],
  'messageList.toNewest': ['To the newest message', '回到最新消息'],
  'messageList.newBelow': ['{{count}} new', '{{count}} 条新消息'],
  'messageList.empty': ['No messages yet. Say hello!', '还没有消息，打个招呼吧'],
  'messageList.noNotices': ['No notices yet', '还没有通知'],
  'messageList.leftGroup': ['You left this group.', '你已退出该群聊'],
  'messageList.removed': ['You were removed from this group.', '你已被移出该群聊'],
  'messageList.select': ['Select message', '选择消息'],
  'messageList.deselect': ['Deselect message', '取消选择消息'],
  'messageList.viewCard': ['View profile', '查看名片'],
  'messageList.sending': ['Sending', '发送中'],
  'messageList.read': ['Read', '已读'],
  'messageList.unread': ['Not read yet', '未读'],
} as const satisfies TextTable;
