import { t, type PlainTextKey } from '@/foundation/i18n/texts';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { succeeds } from '@/foundation/ui/attempt';

/** Runs a change of the group and shows a failure; returns whether it succeeded. */
export const changeGroup = (
  change: () => Promise<unknown>,
  failure: PlainTextKey = 'groupSetting.changeFailed',
): Promise<boolean> => succeeds(change, failure);

export function confirmDestructive(title: string, action: string, run: () => void): void {
  showThemedAlert({
    title,
    buttons: [
      { text: t('common.cancel'), style: 'cancel' },
      { text: action, style: 'destructive', onPress: run },
    ],
  });
}
