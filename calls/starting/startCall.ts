import { openLiveKitCallOverlay, type LiveKitCallTarget } from '@/calls/callOverlay';
import { isLiveKitCallEnabled, isVoiceCallEntryVisible } from '@/foundation/config/appConfig';
import { t } from '@/foundation/i18n/texts';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';

/** Starts a call; `name` is the person's name as the present page shows it. */
export function startCall(
  peerImUserId: string,
  name: string,
  mediaType: LiveKitCallTarget['mediaType'],
): void {
  if (!isVoiceCallEntryVisible() || !peerImUserId) return;
  if (!isLiveKitCallEnabled()) return showThemedAlert({ message: t('call.notReady') });
  const peerName = name.trim();
  const isName = peerName !== '' && peerName !== '—' && peerName !== peerImUserId;
  openLiveKitCallOverlay({
    mode: 'outgoing',
    peerImUserId,
    mediaType,
    ...(isName && { peerName }),
  });
}
