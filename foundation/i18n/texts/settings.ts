import type { TextTable } from './table';

export const settingsTexts = {
  'messageNotification.title': ['New Message Notifications', '新消息通知'],
  'messageNotification.entryHint': [
    'Choose how new messages reach you',
    '选择接收新消息提醒的方式',
  ],
  'messageNotification.hint': [
    'Applies to every chat. Muted chats stay quiet.',
    '对所有聊天生效，已设免打扰的聊天不受影响。',
  ],
  'messageNotification.permissionPrompt': [
    'Turn on notifications so you never miss a message from your friends.',
    '开启通知，第一时间收到好友消息提醒。',
  ],
  'messageNotification.permissionNotNow': ['Not Now', '暂不开启'],
  'messageNotification.permissionTurnOn': ['Turn On', '开启通知'],
  'messageNotification.saveSuccess': ['Saved', '已保存'],
  'messageNotification.saveFailed': ['Couldn’t save. Please try again.', '保存失败，请稍后重试'],
  'messageNotification.options.receiveAndNotify': ['Receive and notify', '接收并提醒'],
  'messageNotification.options.notReceive': ['Don’t receive', '不接收'],
  'messageNotification.options.receiveNoOfflinePush': [
    'Receive without notifications',
    '接收但不提醒',
  ],

  'settings.language': ['Language', '语言'],
  'settings.langEn': ['English', 'English'],
  'settings.langZh': ['Chinese', '中文'],
  'settings.about.userAgreement': ['Terms of Service', '用户协议'],

  'privacy.cannotMessagePeer': ['This user is not accepting messages.', '对方暂不收消息'],
  'privacy.peerRefusesGroupInvite': ['{{name}} declined the group invite', '{{name}}拒绝加入群聊'],

  'taskCenter.invite.bindMissingCode': ['Please enter an invite code', '请输入邀请码'],
} as const satisfies TextTable;
