/*
 * Pairs of English and Chinese wording for acting on a chat message and for turning a voice
 * message into text.
 */
import type { TextTable } from './table';

/**
 * The two empty results differ: nothingButEnglish also tells the reader that only English can be
 * converted, while nothing gives no cause. addressMissing covers a message without a recording, so
 * it offers no retry, unlike failed.
 */
export const messageActionsTexts = {
  'messageActions.select': ['Select', '多选'],
  'messageActions.toText': ['To text', '转文本'],
  'messageActions.earpiece': ['Earpiece', '听筒播放'],
  'messageActions.recallFailed': ['Couldn’t recall the message', '消息撤回失败'],
  'messageActions.deleteFailed': ['Couldn’t delete the message', '消息删除失败'],

  'voiceToText.working': ['Converting to text…', '正在转换为文字…'],
  'voiceToText.addressMissing': [
    'This voice message has no recording to convert.',
    '转换失败：语音地址不可用',
  ],
  'voiceToText.nothing': ['Nothing was recognised.', '未识别到内容'],
  'voiceToText.nothingButEnglish': [
    'Nothing was recognised. Only English can be converted here.',
    '未识别到内容。当前仅支持英文语音转换。',
  ],
  'voiceToText.failed': ['Couldn’t convert to text. Please try again.', '转换失败，请稍后重试'],
} as const satisfies TextTable;
