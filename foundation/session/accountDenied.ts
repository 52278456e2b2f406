import { ACCOUNT_SUPPORT_EMAIL } from '@/foundation/config/appConfig';
import { getAppLocale, type AppLocale } from '@/foundation/i18n/language';
import { t } from '@/foundation/i18n/texts';
import { copySupportAddress, openSupportMail } from '@/foundation/links/supportMail';
import { navigationRef } from '@/foundation/navigation/navigationRef';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import type { ThemedAlertRequest } from '@/foundation/ui/alerts/alertQueue';

export interface AccountDeniedRequest {
  /** Opens the account appeal. */
  appealToken?: string;
  /** Runs when the user is done with the alert. */
  onConfirm?: () => void;
  /** Whether a page of the account is behind the alert. */
  hidesPage?: boolean;
}

/** Returns a text about the penalty of a refused account; undefined when there is none. */
export type PenaltyLookup = (
  appealToken: string,
  locale: AppLocale,
) => Promise<{ penalty: string; reason: string } | undefined>;

let lookUpPenalty: PenaltyLookup | undefined;

/** Provided by the appeals, which know the penalty of a refused account. */
export function registerPenaltyLookup(lookup: PenaltyLookup): void {
  lookUpPenalty = lookup;
}

/** The one explanation for a refused account, at sign-in and during a session. */
export function showAccountStatusDeniedAlert({
  appealToken,
  onConfirm,
  hidesPage,
}: AccountDeniedRequest): void {
  let isAnswered = false;
  const answer = (act?: () => void) => () => {
    isAnswered = true;
    act?.();
  };
  const openAppeal = () => {
    if (!appealToken || !navigationRef.isReady()) return;
    // The way back from the appeal must not lead to screens of the ended session.
    onConfirm?.();
    navigationRef.navigate('AccountAppeal', { appealToken });
  };
  const alert: ThemedAlertRequest = {
    title: t('loginAlert.accountStatusTitle'),
    message: t(
      appealToken ? 'loginAlert.accountStatusAppealBody' : 'loginAlert.accountStatusAbnormalBody',
    ),
    detail: ACCOUNT_SUPPORT_EMAIL,
    detailLabel: t('loginAlert.supportEmailLabel'),
    detailPosition: 'belowActions',
    detailAction: {
      text: t('loginAlert.copySupportEmail'),
      onPress: copySupportAddress,
    },
    contentAlign: 'center',
    hidesPage,
    cancelable: false,
    buttons: [
      ...(appealToken ? [{ text: t('loginAlert.appeal'), onPress: answer(openAppeal) }] : []),
      {
        text: t('loginAlert.contactSupport'),
        onPress: answer(() => {
          void openSupportMail('loginAlert.supportMailSubject');
          onConfirm?.();
        }),
      },
      {
        text: t('loginAlert.accountStatusGotIt'),
        style: 'cancel' as const,
        onPress: answer(onConfirm),
      },
    ],
  };
  showThemedAlert(alert);
  if (!appealToken || !lookUpPenalty) return;

  lookUpPenalty(appealToken, getAppLocale()).then(
    (found) => {
      if (!found || isAnswered) return;
      const [first = '', second = ''] = (alert.message ?? '').split('\n');
      const message = [first, t('loginAlert.penaltyDetailLine', found), second]
        .filter(Boolean)
        .join('\n');
      showThemedAlert({ ...alert, message, replaces: alert });
    },
    (error: unknown) => console.warn('[AccountDenied] penalty not known', error),
  );
}
