import { t } from '@/foundation/i18n/texts';
import { safeOpenUrl } from '@/foundation/links/externalLinks';
import { showToast } from '@/foundation/ui/toasts/toasts';

/** Opens a web page that somebody else has written into a chat. */
export async function openWebLink(url: string): Promise<void> {
  const isOpen = await safeOpenUrl(url, { webPagesOnly: true }).catch(() => false);
  if (!isOpen) showToast({ type: 'error', text1: t('assets.linkOpenFailed') });
}
