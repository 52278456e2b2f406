/*
 * Puts the trimmed text of an answer on the clipboard, and confirms it with a toast only when
 * `succeeds` reports that the write went through.
 */
import { t } from '@/foundation/i18n/texts';
import { succeeds } from '@/foundation/ui/attempt';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { writeClipboard } from '@/platform/device/clipboard';

/** Copies an answer with its Markdown marks. */
export async function copyAnswer(text: string): Promise<void> {
  if (!(await succeeds(() => writeClipboard(text.trim()), 'aiAssistant.copyFailed'))) return;
  showToast({ type: 'success', text1: t('aiAssistant.copied') });
}
