import type { TextTable } from './table';

/** Previews of last messages that are no text, in the conversation list. */
export const chatPreviewTexts = {
  'preview.image': ['[Image]', '[图片]'],
  'preview.file': ['[File]', '[文件]'],
  'preview.voice': ['[Voice]', '[语音]'],
  'preview.video': ['[Video]', '[视频]'],
  'preview.location': ['[Location]', '[位置]'],
  'preview.sticker': ['[Animated Sticker]', '[动画表情]'],
  'preview.history': ['[Chat History]', '[聊天记录]'],
  'preview.system': ['[System Message]', '[系统消息]'],
  'preview.redpacket': ['[Red Packet]', '[红包]'],
  'preview.redpacketNotice': ['[Red Packet Notice]', '[红包通知]'],
  'preview.transfer': ['[Transfer]', '[转账]'],
  'preview.receiveNotice': ['[Payment Received]', '[到账通知]'],

  'ixNotice.lotteryWin': [
    '🎉 Congrats! Your post earned a posting reward: {{points}} points!',
    '🎉 恭喜！你的Post获得发帖奖励：{{points}}积分！',
  ],
  'ixNotice.dailyReminder': [
    'Complete interaction tasks to earn points. Join now!',
    '完成互动任务赚积分，快来参与！',
  ],
} as const satisfies TextTable;
