import { leaveChatToConversationList } from '@/chat/core/chatNavigation';
import { forgetRetainedConversation } from '@/chat/list/retention';
import { t, type TextKey } from '@/foundation/i18n/texts';
import { showThemedAlert } from '@/foundation/ui/alerts';
import { showToast } from '@/foundation/ui/toasts';
import { TYPES } from '@/platform/im/constants';
import { TUIGroupService } from '@/platform/im/engine';

type PlainKey = Extract<TextKey, `groupSetting.${string}Failed` | `groupSetting.${string}Success`>;

/** Runs a change of the group; tells the user when it failed, and gives whether it went well. */
export async function changeGroup(
  change: () => Promise<unknown>,
  failure: PlainKey = 'groupSetting.changeFailed',
): Promise<boolean> {
  try {
    await change();
    return true;
  } catch (error) {
    console.warn('[group]', error);
    showToast({ type: 'error', text1: t(failure) });
    return false;
  }
}

export function confirmDestructive(title: string, action: string, run: () => void): void {
  showThemedAlert({
    title,
    buttons: [
      { text: t('common.cancel'), style: 'cancel' },
      { text: action, style: 'destructive', onPress: run },
    ],
  });
}

const ENDINGS = {
  leave: {
    question: 'ChatSetting.CONFIRM_LEAVE',
    action: 'ChatSetting.LEAVE_GROUP',
    run: (groupID: string) => TUIGroupService.quitGroup(groupID),
    done: 'groupSetting.leaveSuccess',
    failed: 'groupSetting.leaveFailed',
  },
  disband: {
    question: 'ChatSetting.CONFIRM_DISBAND',
    action: 'ChatSetting.DISBAND_GROUP',
    run: (groupID: string) => TUIGroupService.dismissGroup(groupID),
    done: 'groupSetting.dismissSuccess',
    failed: 'groupSetting.dismissFailed',
  },
} as const;

/** Asks first; afterwards the chat is gone and the list of conversations shows. */
export function endMembership(how: keyof typeof ENDINGS, groupID: string): void {
  const { question, action, run, done, failed } = ENDINGS[how];
  confirmDestructive(t(question), t(action), () => {
    void changeGroup(() => run(groupID), failed).then((isDone) => {
      if (!isDone) return;
      leaveChatToConversationList();
      forgetRetainedConversation(TYPES.CONV_GROUP + groupID);
      showToast({ type: 'success', text1: t(done) });
    });
  });
}
