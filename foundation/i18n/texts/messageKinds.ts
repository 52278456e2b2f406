import type { TextTable } from './table';

/** Messages and the cards in chats. */
export const messageKindsTexts = {
  'message.showAll': ['Show all', '展开全文'],
  'message.play': ['Play', '播放'],
  'message.pause': ['Pause', '暂停'],
  'message.notHeard': ['Not played yet', '未播放'],
  'message.videoProgress': ['Video progress', '播放进度'],
  'message.saveVideo': ['Save video', '保存视频到相册'],

  'assets.walletReceiveCardTitle': ['Payment received', '收款到账通知'],
  'assets.walletReceiveCardNetwork': ['Network', '网络'],
  'assets.walletReceiveCardFrom': ['From', '付款方'],
  'assets.walletReceiveCardTime': ['Time', '时间'],
  'assets.walletReceiveCardFooter': ['View transaction details', '查看交易详情'],
  'assets.walletReceiveCardNoDetail': ['No transaction link available', '暂无交易详情链接'],
  'assets.linkOpenFailed': ['Unable to open link', '无法打开链接'],

  'live.share.cardTag': ['Live now', '正在直播'],
  'live.share.cardOver': ['Live ended', '直播已结束'],
  'live.common.live': ['Live', '直播'],
  'live.replay.cardTag': ['Live replay', '直播回放'],
  'live.replay.titleFallback': ['Live replay', '直播回放'],
  'share.noLive': ['This live room can’t be shared', '缺少直播场次'],
  'share.noReceiver': ['Choose whom to send it to', '请选择分享对象'],
  'share.notReady': ['The chat isn’t connected yet. Try again.', '聊天尚未连接，请重试'],
  'live.replay.hostFallback': ['Host', '主播'],
} as const satisfies TextTable;
