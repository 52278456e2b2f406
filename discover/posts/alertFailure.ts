import { errorDetail } from '@/foundation/errors/errorText';
import { t, type PlainTextKey } from '@/foundation/i18n/texts';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';

/** Below the words for what didn't work: why, or what to do. It never says the same again. */
export function failureReasonOrHint(title: PlainTextKey, error: unknown): string {
  const reason = errorDetail(error);
  return reason && reason !== t(title) ? reason : t('discover.tryAgain');
}

/** What didn't work, and why or what to do. */
export const alertFailure =
  (title: PlainTextKey) =>
  (error: unknown): void =>
    showThemedAlert({ title: t(title), message: failureReasonOrHint(title, error) });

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
