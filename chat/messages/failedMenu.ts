import { deleteFailedMessage, resendMessage } from '@/chat/sending/sendFailures';
import type { SendFailureReason } from '@/chat/sending/sendFailureRules';
import { t } from '@/foundation/i18n/texts';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import type { MessageModel } from '@/platform/im/models';

/** What can be done with a message that was not delivered. */
export function showFailedMenu(message: MessageModel, reason: SendFailureReason | undefined): void {
  const remove = {
    text: t('common.delete'),
    style: 'destructive',
    onPress: () => void deleteFailedMessage(message),
  } as const;
  if (reason === 'muted') {
    showThemedAlert({
      message: t('chat.mutedCannotSend'),
      buttons: [remove, { text: t('common.confirm'), style: 'cancel' }],
    });
    return;
  }
  showThemedAlert({
    title: t('chat.sendFailTitle'),
    message: t('chat.sendFailResendConfirm'),
    buttons: [
      { text: t('chat.resend'), onPress: () => void resendMessage(message) },
      remove,
      { text: t('common.cancel'), style: 'cancel' },
    ],
  });
}
