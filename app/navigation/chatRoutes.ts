/** The pages that follow a chat or the list of chats, in both stacks. */
export const CHAT_FOLLOW_ON_ROUTES = [
  'ChatSetting',
  'ChatSearch',
  'ChatTransferTokenPicker',
  'ChatRedPacketTokenPicker',
  'RedpacketDetail',
  'MergerMessageDetail',
  'InviteToGroup',
  'GroupApplication',
  'GroupQRCode',
  'GroupAnnouncementDetail',
  'GroupAnnouncementEditor',
  'ScanQR',
  'SearchJoinGroup',
] as const;
