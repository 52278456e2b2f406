import { queryOptions } from '@tanstack/react-query';
import { withIMAction } from '@/foundation/chat/chatClient';
import type { ReportEvidenceMessage } from '@/foundation/api/reports';
import { TYPES } from '@/platform/im/constants';
import type { IMMessage } from '@/platform/im/models/messages';

const MAX_PREVIEW_LENGTH = 500;

/** Always in Chinese: the moderators may not read the reporter's language. */
const LABELS: Partial<Record<string, string>> = {
  [TYPES.MSG_IMAGE]: '[图片]',
  [TYPES.MSG_AUDIO]: '[语音]',
  [TYPES.MSG_VIDEO]: '[视频]',
  [TYPES.MSG_FILE]: '[文件]',
  [TYPES.MSG_CUSTOM]: '[自定义消息]',
};

function extractMessagePreview({ type, payload }: IMMessage): string {
  const { text, description } = payload as { text?: unknown; description?: unknown };
  const said = [text, description].find((part) => typeof part === 'string' && part.trim() !== '');
  return said ? String(said).trim().slice(0, MAX_PREVIEW_LENGTH) : (LABELS[type] ?? `[${type}]`);
}

export const toReportEvidenceMessage = (message: IMMessage): ReportEvidenceMessage => ({
  msgId: message.ID,
  msgType: message.type,
  fromUserId: message.from,
  text: extractMessagePreview(message),
  timestamp: Math.trunc(message.time),
});

/** The newest messages of a chat, newest first. */
export const recentMessagesForReportQuery = (conversationID: string) =>
  queryOptions({
    queryKey: ['im', conversationID, 'evidence'],
    staleTime: 0,
    queryFn: async () => {
      const { data } = await withIMAction({
        actionName: 'load-messages-for-report',
        run: (chat) => chat.getMessageList({ conversationID, count: 50 }),
      });
      return [...data.messageList].reverse();
    },
  });
