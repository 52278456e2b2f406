import { ACCOUNT_SUPPORT_EMAIL } from '@/foundation/config/appConfig';
import { say, type Phrase } from '@/foundation/i18n/texts';
import { copyText } from '@/foundation/ui/toasts/copyText';
import { safeOpenUrl } from './externalLinks';

export const copySupportAddress = (): void =>
  void copyText(ACCOUNT_SUPPORT_EMAIL, say('loginAlert.supportEmailCopied'));

/** Begins an e-mail to those who help; where nothing opens one, the address is copied. */
export async function writeToSupport(subject: Phrase): Promise<void> {
  const address = `mailto:${ACCOUNT_SUPPORT_EMAIL}?subject=${encodeURIComponent(say(subject))}`;
  if (!(await safeOpenUrl(address))) copySupportAddress();
}
