import { t } from '@/foundation/i18n/texts';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { requestMediaPermission } from '@/platform/media/permissions';

/** Asks for the microphone, and tells the user when it isn't allowed. */
export async function ensureMicrophonePermission(): Promise<boolean> {
  const isAllowed = await requestMediaPermission('microphone');
  if (!isAllowed) showToast({ type: 'error', text1: t('voice.needsMicrophone') });
  return isAllowed;
}
