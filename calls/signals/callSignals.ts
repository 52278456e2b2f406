import { isLiveKitCallOverlayActive, openLiveKitCallOverlay } from '@/calls/callOverlay';
import {
  dismissIncomingCallAlert,
  reminderModeForNotice,
  setIncomingCallReminder,
} from '@/calls/ringing/reminder';
import { listenToChat } from '@/foundation/chat/chatClient';
import { isLiveKitCallEnabled } from '@/foundation/config/appConfig';
import { t } from '@/foundation/i18n/texts';
import { myId, whileSignedIn } from '@/foundation/session/perAccount';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { isInForeground } from '@/platform/device/appState';
import { EVENT } from '@/platform/im/constants';
import type { IMMessage } from '@/platform/im/models/messages';
import {
  isCallNotificationSupported,
  openIncomingCallSettings,
  showIncomingCallNotification,
  startIncomingCallRing,
  type IncomingCallNotice,
} from '@/platform/notifications/callNotifications';
import { parseSignalFromMessage, type LiveKitCallSignal } from './callSignal';

const MOST_REMEMBERED = 200;

/** The newest ids; the eldest makes room. */
function createRecentIds() {
  const ids = new Set<string>();
  return {
    has: (id: string) => ids.has(id),
    add(id: string) {
      ids.add(id);
      const [eldest = ''] = ids.size > MOST_REMEMBERED ? ids : [];
      ids.delete(eldest);
    },
  };
}
const seen = createRecentIds();
const ended = createRecentIds();

/** The news of a call came before the call itself was shown. */
export const wasIncomingCallEnded = (callId: string): boolean => ended.has(callId.trim());

const listeners = new Set<(signal: LiveKitCallSignal) => void>();

/** Hears that a call was accepted or is over, whichever it is. */
export function subscribeLiveKitCallTerminalSignal(
  listener: (signal: LiveKitCallSignal) => void,
): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

let hasHintedAtPopup = false;

const askForSettings = (message: string, kind: 'notification' | 'callPopup') =>
  showThemedAlert({
    message,
    buttons: [
      { text: t('common.cancel'), style: 'cancel' },
      { text: t('call.toSettings'), onPress: () => void openIncomingCallSettings(kind) },
    ],
  });

/** Tells the user which setting keeps the phone from ringing. */
function hintAtCallSettings({ posted, canLaunch, reason }: IncomingCallNotice): void {
  if (!posted && reason !== 'error') askForSettings(t('call.notificationsOff'), 'notification');
  if (canLaunch || hasHintedAtPopup) return;
  hasHintedAtPopup = true;
  askForSettings(t('call.popupOff'), 'callPopup');
}

/** The one invitation that is on its way to the screen: a second one finds it taken. */
let arriving = '';

async function openIncomingCall({ callId, callerImUserId: caller, mediaType }: LiveKitCallSignal) {
  const isBusy = arriving !== '' || isLiveKitCallOverlayActive();
  if (!caller || caller === myId() || seen.has(callId) || isBusy) return;
  arriving = callId;
  const isHere = whileSignedIn();
  try {
    const wasInForeground = isInForeground();
    const notice = await showIncomingCallNotification({ callId, peerImUserId: caller, mediaType });
    if (ended.has(callId) || !isHere()) return await dismissIncomingCallAlert(callId);
    if (wasInForeground && isCallNotificationSupported()) hintAtCallSettings(notice);
    void startIncomingCallRing(callId);
    setIncomingCallReminder(reminderModeForNotice(notice.posted), callId);
    seen.add(callId);
    openLiveKitCallOverlay({ mode: 'incoming', callId, peerImUserId: caller, mediaType });
  } finally {
    arriving = '';
  }
}

function handleCallSignal(signal: LiveKitCallSignal): void {
  const { action, callId } = signal;
  if (action === 'invite') return void openIncomingCall(signal);
  console.info('[LiveKitCall] signal', action, callId);
  if (action !== 'accepted') ended.add(callId);
  void dismissIncomingCallAlert(callId);
  for (const listener of [...listeners]) listener(signal);
}

/** Finds the signals of calls among new messages, and follows them. */
export function handleCallMessages({ data }: { data: IMMessage[] }): void {
  for (const message of data) {
    const signal = parseSignalFromMessage(message, myId() ?? '');
    if (signal) handleCallSignal(signal);
  }
}

/** Receives calls as long as a user is signed in; builds with the call kit hear them through that. */
export function installLiveKitCallSignalListener(): (() => void) | undefined {
  if (!isLiveKitCallEnabled()) return undefined;
  return listenToChat({ [EVENT.MESSAGE_RECEIVED]: handleCallMessages });
}
