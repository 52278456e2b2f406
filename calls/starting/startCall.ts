import { openLiveKitCallOverlay, type LiveKitCallTarget } from '@/calls/callOverlay';
import { isLiveKitCallEnabled, isVoiceCallEntryVisible } from '@/foundation/config/appConfig';
import { t } from '@/foundation/i18n/texts';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';

/** Calls somebody, who is named as whoever asks for it knows them. */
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
