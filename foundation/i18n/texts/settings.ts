import type { TextTable } from './table';

export const settingsTexts = {
  'messageNotification.title': ['New Message Notifications', '新消息通知'],
  'messageNotification.hint': [
    'Applies to every chat. Muted chats stay quiet.',
    '对所有聊天生效，已设免打扰的聊天不受影响。',
  ],
  'messageNotification.waitingHint': [
    'New messages wait for you. They are there when you receive messages again, or start the app anew. Calls still ring.',
    '新消息会为你保留，恢复接收或重新打开应用后即可查看。来电仍会响铃。',
  ],
  'messageNotification.switch': ['Notifications', '消息通知'],
  'messageNotification.permissionPrompt': [
    'Turn on notifications so you never miss a message from your friends.',
    '开启通知，第一时间收到好友消息提醒。',
  ],
  'messageNotification.permissionTurnOn': ['Turn On', '开启通知'],
  'messageNotification.permissionDenied': [
    'Allow notifications for Vorna in the settings of your device.',
    '请在设备的系统设置中允许 Vorna 发送通知。',
  ],
  'messageNotification.onlyHere': [
    'Your choice is saved on this device and applies here. On your other devices, notifications stay as they were.',
    '您的选择已保存并在本设备生效，其他设备上的通知保持不变。',
  ],
  'messageNotification.saveSuccess': ['Saved', '已保存'],
  'messageNotification.saveFailed': ['Could not save. Please try again.', '保存失败，请稍后重试'],
  'messageNotification.options.receiveAndNotify': [
    'Receive messages online and offline push notifications when offline',
    '在线时接收消息，离线时接收推送通知',
  ],
  'messageNotification.options.notReceive': [
    'Do not receive messages online or offline',
    '在线和离线时均不接收消息',
  ],
  'messageNotification.options.receiveNoOfflinePush': [
    'Receive messages online but no offline push notifications',
    '在线时接收消息，离线时不接收推送通知',
  ],

  'settings.language': ['Language', '语言'],
  'settings.langEn': ['English', 'English'],
  'settings.langZh': ['Chinese', '中文'],
  'settings.allSettingsTitle': ['Settings', '设置'],
  'settings.currentVersion': ['Current version: V{{version}}', '当前版本：V{{version}}'],
  'settings.general.title': ['General', '通用'],
  'settings.account.title': ['Account', '账号'],
  'settings.account.email': ['Email', '邮箱'],
  'settings.account.bindWallet': ['Wallet', '钱包'],
  'settings.account.notBound': ['Not bound', '未绑定'],
  'settings.account.deleteAccount': ['Deactivate Account', '注销账号'],
  'settings.account.deleteConfirmTitle': ['Deactivate Account', '注销账号'],
  'settings.account.deleteConfirmMessage': [
    'All account benefits will end, all data will be deleted, and this action cannot be undone.',
    '注销后账号权益将终止，所有数据将被删除，且无法恢复。',
  ],
  'settings.account.deleteUnsentPayment': [
    'You have signed a payment of {{amounts}} that hasn’t gone out yet. Without your account, this device can’t send it any more.',
    '你已签名的 {{amounts}} 付款尚未发出。注销后，本设备将无法再发送。',
  ],
  'settings.account.deleteConfirmAction': ['Confirm Deactivation', '确认注销'],
  'settings.account.deleteFailedTitle': ['Deactivation Failed', '注销失败'],
  'settings.account.deleteFailed': [
    'Unable to deactivate your account. Please try again later.',
    '暂时无法注销账号，请稍后重试',
  ],
  'settings.theme.title': ['Appearance', '外观'],
  'settings.theme.system': ['Match system', '跟随系统'],
  'settings.theme.light': ['Light', '浅色'],
  'settings.theme.dark': ['Dark', '深色'],
  'settings.theme.hint': [
    'When set to Match system, the app follows your device light/dark setting, including the keyboard and other system UI.',
    '选择跟随系统后，应用会随设备的浅色或深色设置变化，键盘等系统界面也会一起变化。',
  ],
  'settings.storage.title': ['Storage', '存储空间'],
  'settings.storage.calculating': ['Calculating cache…', '正在计算缓存…'],
  'settings.storage.cacheSize': ['Media cache {{size}}', '媒体缓存 {{size}}'],
  'settings.storage.clearTitle': ['Clear media cache', '清理媒体缓存'],
  'settings.storage.clearAction': ['Clear cache', '清理缓存'],
  'settings.storage.clearConfirm': [
    'Clear {{size}} of media cached for this account? Chat messages will remain, but media will need to be downloaded again.',
    '将清理当前账号的 {{size}} 媒体缓存。聊天消息不会被删除，媒体文件需要重新下载。',
  ],
  'settings.storage.clearSuccess': ['Cache cleared', '缓存已清理'],
  'settings.storage.clearFailed': [
    'Unable to clear cache. Please try again.',
    '清理缓存失败，请重试',
  ],

  'profile.vornaIdLabel': ['Vorna ID: {{id}}', 'Vorna ID：{{id}}'],
  'profile.menu.settings': ['Settings', '设置'],
  'profile.menu.logout': ['Log out', '退出登录'],
  'profile.logout.title': ['Log out', '退出登录'],
  'profile.logout.message': ['Are you sure you want to log out?', '确定要退出登录吗？'],
  'profile.logout.unsentPayment': [
    'You have signed a payment of {{amounts}} that hasn’t gone out yet. It waits on this device until you sign in again. Log out all the same?',
    '你已签名的 {{amounts}} 付款尚未发出，将保留在本设备上，直到你再次登录。仍要退出登录吗？',
  ],

  'session.noticeTitle': ['Signed out', '提示'],
  'session.signedInElsewhere': [
    'Your account was signed in on another device. Please sign in again.',
    '账号已在其他设备登录，请重新登录',
  ],
  'session.expired': [
    'Your session has ended. Please sign in again.',
    '登录已失效，请重新登录后再试',
  ],

  'settings.about.stickers': [
    'Stickers: Fluent Emoji © Microsoft (MIT); people by Pablo Stanley, Open Peeps (CC0).',
    '贴纸：Fluent Emoji © Microsoft（MIT）；人物来自 Pablo Stanley 的 Open Peeps（CC0）。',
  ],
  'settings.about.places': [
    'Places: GeoNames (geonames.org), CC BY 4.0, shortened and changed; names of regions © Unicode, Inc.',
    '地名：GeoNames（geonames.org），CC BY 4.0，有删减和改动；地区名称 © Unicode, Inc.',
  ],
  'settings.account.notDeletedTitle': ['Your account was not deleted', '账号未注销'],
  'settings.account.notDeleted': [
    'Your session had ended. Sign in again to deactivate your account.',
    '登录已失效，请重新登录后再注销账号。',
  ],
  'settings.about.title': ['About', '关于'],
  'settings.about.checkUpdate': ['Check for updates', '检查更新'],
  'settings.about.checkFailed': ['Update check failed', '检查更新失败'],
  'settings.about.upToDate': ["You're on the latest version", '已是最新版本'],
  'settings.about.newVersionTitle': [
    'New version available: {{version}}',
    '发现新版本 {{version}}',
  ],
  'settings.about.updateNow': ['Update now', '立即更新'],
  'settings.about.updateLater': ['Later', '稍后再说'],
  'settings.about.noDownloadUrl': ['No download URL is available yet', '暂无下载地址'],
  'settings.about.userAgreement': ['Terms of Service', '用户协议'],
  'settings.about.privacyPolicy': ['Privacy Policy', '隐私政策'],

  'privacy.cannotMessagePeer': ['This user is not accepting messages.', '对方暂不收消息'],
  'privacy.peerRefusesGroupInvite': ['{{name}} declined the group invite', '{{name}}拒绝加入群聊'],
} as const satisfies TextTable;
