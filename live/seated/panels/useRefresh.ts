import { t } from '@/foundation/i18n/texts';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { useAction } from '@/foundation/ui/useAction';

/** Reads a list of rooms anew for somebody who has pulled it, and who hears how it went. */
export function useRefresh(read: () => Promise<unknown>): () => Promise<unknown> {
  const { run } = useAction(async () => {
    await read();
    showToast({ type: 'success', text1: t('seated.toast.refreshSuccess') });
  }, 'seated.toast.refreshFailed');
  return run;
}
