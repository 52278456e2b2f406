import {
  getCallKitLastError,
  getCallKitNotReadyMessageKey,
} from '@/calls/callKit/callKitLoginState';
import { openLiveKitCallOverlay, type LiveKitCallTarget } from '@/calls/callOverlay';
import { isLiveKitCallEnabled, isVoiceCallEntryVisible } from '@/foundation/config/appConfig';
import { t, type PlainTextKey } from '@/foundation/i18n/texts';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { TUICallKit } from '@/platform/rooms/callKit';

/** What keeps the call kit from placing a call. */
function callKitObstacle(): PlainTextKey | null {
  const notReady = getCallKitNotReadyMessageKey();
  if (notReady) console.warn('[VoiceCall] call kit not ready', getCallKitLastError());
  return notReady ?? (TUICallKit.canCall() ? null : 'call.callUnavailable');
}

/** Starts a call; `name` is the person's name as the present page shows it. */
export function startCall(
  peerImUserId: string,
  name: string,
  mediaType: LiveKitCallTarget['mediaType'],
): void {
  if (!isVoiceCallEntryVisible() || !peerImUserId) return;
  const isThroughKit = !isLiveKitCallEnabled();
  const obstacle = isThroughKit && callKitObstacle();
  if (obstacle) return showThemedAlert({ message: t(obstacle) });
  const peerName = name.trim();
  const isName = peerName !== '' && peerName !== '—' && peerName !== peerImUserId;
  openLiveKitCallOverlay({
    mode: 'outgoing',
    peerImUserId,
    mediaType,
    ...(isName && { peerName }),
    ...(isThroughKit && { isThroughKit }),
  });
}
