import { t, type PlainTextKey } from '@/foundation/i18n/texts';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';

/** Resolves with whether the user said yes. */
export const confirmAction = (question: {
  title: PlainTextKey;
  message: PlainTextKey;
  yes: PlainTextKey;
  no?: PlainTextKey;
}): Promise<boolean> =>
  new Promise((resolve) => {
    const { title, message, yes, no = 'common.cancel' } = question;
    showThemedAlert({
      title: t(title),
      message: t(message),
      onUnanswered: () => resolve(false),
      buttons: [
        { text: t(no), style: 'cancel', onPress: () => resolve(false) },
        { text: t(yes), style: 'destructive', onPress: () => resolve(true) },
      ],
    });
  });
