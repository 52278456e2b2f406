import type { TextTable } from './table';

export const forwardTexts = {
  /** Stands for a voice message wherever only text can go. */
  'forward.voice': ['[Voice] {{seconds}}"', '[语音] {{seconds}}"'],
  'forward.message': ['[Message]', '[消息]'],
  'forward.history': ['Chat History', '聊天记录'],
  'forward.compatible': ['[Chat history]', '[聊天记录]'],

  'forward.title': ['Select', '选择'],
  'forward.close': ['Close forwarding', '关闭转发'],
  'forward.several': ['Multi-select', '多选'],
  'forward.confirm': ['Confirm', '确定'],
  'forward.search': ['Search recent chats', '搜索最近对话'],
  'forward.recent': ['Recent chats', '最近的对话'],
  'forward.noRecent': ['No recent chats', '暂无最近对话'],
  'forward.sendTo': ['Send to', '发送给'],
  'forward.count': ['[Chat history] {{count}} messages', '[聊天记录] 共 {{count}} 条'],
  'forward.note': ['Leave a message', '给好友留言'],
  'forward.emoji': ['Choose emoji', '选择表情'],
  'forward.sent': ['Forwarded', '转发成功'],
  'forward.failed': ['Send failed', '发送失败'],
  'forward.recalled': ['This message has been recalled', '该消息已被撤回'],
  /** Between the names of several chats. */
  'forward.comma': [', ', '、'],

  'history.unavailable': ['Message unavailable', '消息不存在或已失效'],
  'history.tooDeep': ['Merged message layers exceed limit', '合并消息层级过深，暂不支持展开'],
  'history.failed': ['Failed to load chat history', '加载聊天记录失败，请稍后重试'],
  'history.summaryOnly': [
    'The full chat record is temporarily unavailable. Showing the saved summary.',
    '完整聊天记录暂时无法加载，以下为发送时保存的摘要。',
  ],
  'history.openNested': ['Open nested chat history', '打开嵌套聊天记录'],
  'history.viewImage': ['View image', '查看图片'],
  'history.openFile': ['Open file', '查看文件'],
  'history.viewSticker': ['View sticker', '查看表情'],
  'history.reload': ['Tap to reload', '点击重新加载'],
  'history.mediaGone': [
    'Media is unavailable or expired. Ask the sender to resend it.',
    '媒体文件不可用或已过期，请让发送方重新发送',
  ],
} as const satisfies TextTable;
