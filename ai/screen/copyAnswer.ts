import { t } from '@/foundation/i18n/texts';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { writeClipboard } from '@/platform/device/clipboard';

/** Copies a text as it was written, its marks included. */
export async function copyAnswer(text: string): Promise<void> {
  try {
    await writeClipboard(text.trim());
    showToast({ type: 'success', text1: t('aiAssistant.copied') });
  } catch {
    showToast({ type: 'error', text1: t('aiAssistant.copyFailed') });
  }
}
