import { t } from '@/foundation/i18n/texts';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { useAction } from '@/foundation/ui/useAction';

/** Reads a list of rooms again after a pull, and shows the outcome. */
export function useRefresh(read: () => Promise<unknown>): () => Promise<unknown> {
  const { run } = useAction(async () => {
    await read();
    showToast({ type: 'success', text1: t('seated.toast.refreshSuccess') });
  }, 'seated.toast.refreshFailed');
  return run;
}
