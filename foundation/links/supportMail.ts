import { ACCOUNT_SUPPORT_EMAIL } from '@/foundation/config/appConfig';
import { phraseText, type Phrase } from '@/foundation/i18n/texts';
import { copyText } from '@/foundation/ui/toasts/copyText';
import { safeOpenUrl } from './externalLinks';

export const copySupportAddress = (): void =>
  void copyText(ACCOUNT_SUPPORT_EMAIL, phraseText('loginAlert.supportEmailCopied'));

/** Begins an e-mail to customer support; where no app opens it, the address is copied. */
export async function openSupportMail(subject: Phrase): Promise<void> {
  const address = `mailto:${ACCOUNT_SUPPORT_EMAIL}?subject=${encodeURIComponent(phraseText(subject))}`;
  if (!(await safeOpenUrl(address))) copySupportAddress();
}
