import { t } from '@/foundation/i18n/texts';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { requestMediaPermission } from '@/platform/media/permissions';

/** Says so when the user, or the device, doesn't let the app hear anything. */
export async function ensureMicrophonePermission(): Promise<boolean> {
  const isAllowed = await requestMediaPermission('microphone');
  if (!isAllowed) showToast({ type: 'error', text1: t('voice.needsMicrophone') });
  return isAllowed;
}
