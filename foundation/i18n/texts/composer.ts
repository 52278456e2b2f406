import type { TextTable } from './table';

export const composerTexts = {
  'composer.voice': ['Voice message', '语音消息'],
  'composer.keyboard': ['Keyboard', '键盘'],
  'composer.emoji': ['Emoji and stickers', '表情和贴纸'],
  'composer.more': ['More', '更多'],
  'composer.deleteEmoji': ['Delete emoji', '删除表情'],
  'composer.basicEmoji': ['Emoji', '表情'],
  'composer.stickers': ['Stickers {{number}}', '贴纸 {{number}}'],
  'composer.cancelReply': ['Cancel reply', '取消回复'],
  'composer.tooLong': [
    '{{over}} characters too many. A message holds up to {{most}}.',
    '超出 {{over}} 个字，每条消息最多 {{most}} 个字',
  ],

  'composer.selectedOne': ['1 message selected', '已选择 1 条消息'],
  'composer.selectedMany': ['{{count}} messages selected', '已选择 {{count}} 条消息'],
  'composer.forward': ['Forward', '转发'],
  'composer.forwardSelected': ['Forward selected messages', '转发所选消息'],
  'composer.delete': ['Delete', '删除'],
  'composer.deleteSelected': ['Delete selected messages', '删除所选消息'],
  'composer.deleteOne': ['Delete 1 selected message?', '删除已选择的 1 条消息？'],
  'composer.deleteMany': ['Delete {{count}} selected messages?', '删除已选择的 {{count}} 条消息？'],
  'composer.deleteIncomplete': [
    'Some messages could not be deleted.',
    '部分消息删除失败，请稍后重试',
  ],

  'voice.hold': ['Hold to talk', '按住 说话'],
  'voice.release': ['Release to finish', '松开 结束'],
  'voice.releaseToSend': ['Release to send, swipe up to cancel', '松开发送，上滑取消'],
  'voice.releaseToCancel': ['Release to cancel', '松手取消发送'],
  'voice.needsMicrophone': ['Microphone permission is required', '需要麦克风权限才能发送语音'],
  'voice.notStarted': ['Failed to start recording', '无法开始录音'],
  'voice.tooShort': ['Recording too short', '说话时间太短'],
  'voice.limitReached': ['Voice message sent (60s limit)', '语音已达 60 秒，已自动发送'],
  'voice.notSent': ['Failed to send voice message', '语音发送失败'],

  'media.needsCamera': ['Camera permission is required', '需要相机权限才能拍照或录像'],
  'media.cameraFailed': ['Failed to open camera', '无法打开相机'],
  'media.albumFailed': ['Failed to open album', '无法打开相册'],
  'media.fileFailed': [
    'Unable to read or send this file. Check its format and try again.',
    '文件读取或发送失败，请确认格式可用后重试',
  ],
  'media.pictureBroken': [
    'This picture is damaged and can’t be sent: {{name}}',
    '图片已损坏，无法发送：{{name}}',
  ],
  'media.fileEmpty': [
    'This file is empty and can’t be sent: {{name}}',
    '文件为空，无法发送：{{name}}',
  ],
  'media.tooLargeBy': [
    'File must be 100MB or less ({{size}} MB)',
    '文件不能超过 100MB（{{size}} MB），请压缩后重试',
  ],
  'media.sendHere': ['Send to {{name}}?', '发送给“{{name}}”？'],
  'media.photoLeft': [
    'Your phone closed Vorna while you took a photo.',
    '你拍照时，手机关闭了 Vorna。',
  ],
  'media.sendMany': ['{{count}} files', '{{count}} 个文件'],

  'chatMention.multiSelect': ['Select', '多选'],
  'chatMention.done': ['Done', '完成'],
  'chatMention.noMatch': ['No matching members', '没有匹配的群成员'],
  'chatMention.close': ['Close the list of members', '关闭 @ 成员选择'],
} as const satisfies TextTable;
