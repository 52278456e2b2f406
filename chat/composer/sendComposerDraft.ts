import { navigateToAiAssistant } from '@/chat/core/navigateToAiAssistant';
import { t } from '@/foundation/i18n/texts';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { TUIChatService } from '@/platform/im/engine';
import { hasCompletedAiMention, stripAiMentions } from './mentions/aiMention';
import { beginSend } from './beginSend';
import type { Composer } from './composer';
import { transformTextWithEmojiNamesToKeys } from './panels/emojiNames';
import { namedUsers } from './mentions/mentions';

/** The longest text that the chat service accepts in one message. */
const LONGEST_TEXT = 20_000;

/** A failed send stands in the list, with its reason and a way to try again. */
const shownInList = () => undefined;

/** Sends the text in the field, exactly as it was written. */
export function sendComposerDraft(composer: Composer): void {
  const { isGroup, state, clear } = composer;
  const { text: written, mentions } = state.get();
  if (written.trim() === '') return;
  if (hasCompletedAiMention(written)) {
    clear();
    navigateToAiAssistant({ draftPrompt: stripAiMentions(written) });
    return;
  }
  const text = transformTextWithEmojiNamesToKeys(written);
  const over = text.length - LONGEST_TEXT;
  if (over > 0) {
    showToast({ type: 'error', text1: t('composer.tooLong', { over, most: LONGEST_TEXT }) });
    return;
  }
  const direction = beginSend(composer, 'text-send');
  const atUserList = isGroup ? namedUsers(written, mentions) : [];
  const sent =
    atUserList.length > 0
      ? TUIChatService.sendTextAtMessage({ ...direction, payload: { text, atUserList } })
      : TUIChatService.sendTextMessage({ ...direction, payload: { text } });
  sent.catch(shownInList);
  clear();
}

export function sendSticker(composer: Composer, group: number, name: string): void {
  const direction = beginSend(composer, 'text-send');
  TUIChatService.sendFaceMessage({ ...direction, payload: { index: group, data: name } }).catch(
    shownInList,
  );
}
