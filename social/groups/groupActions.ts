import { errorText } from '@/foundation/errors/errorText';
import { t, type PlainTextKey } from '@/foundation/i18n/texts';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { hideToast, showToast } from '@/foundation/ui/toasts/toasts';

/** Runs a change of the group; tells the user when it failed, and gives whether it went well. */
export async function changeGroup(
  change: () => Promise<unknown>,
  failure: PlainTextKey = 'groupSetting.changeFailed',
): Promise<boolean> {
  // What is tried anew leaves no word of its last failure behind.
  hideToast();
  try {
    await change();
    return true;
  } catch (error) {
    console.warn('[group]', error);
    showToast({ type: 'error', text1: errorText(error, failure) });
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
