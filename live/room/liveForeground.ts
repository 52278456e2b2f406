import { callOverlay, isLiveKitCallOverlayActive } from '@/calls/callOverlay';
import { serialQueue } from '@/foundation/flow/serialQueue';
import { language, type AppLocale } from '@/foundation/i18n/language';
import { t } from '@/foundation/i18n/texts';
import {
  startLiveMediaForeground,
  stopLiveMediaForeground,
} from '@/platform/notifications/mediaService';
import { callAudio } from '@/platform/rooms/callAudio';

/** The notification text for each part that the user can have in a live, shown while another app is in front. */
const PARTS = {
  publisher: { mode: 'publisher', title: 'live.fg.title', message: 'live.fg.broadcasting' },
  viewer: { mode: 'viewer', title: 'live.fg.title', message: 'live.fg.watching' },
  anchor: {
    mode: 'publisher',
    title: 'seated.keepAlive.anchorTitle',
    message: 'seated.keepAlive.anchorDescription',
  },
  videoGuest: {
    mode: 'publisher',
    title: 'seated.keepAlive.coGuestVideoTitle',
    message: 'seated.keepAlive.coGuestVideoDescription',
  },
  audioGuest: {
    mode: 'publisher',
    title: 'seated.keepAlive.coGuestAudioTitle',
    message: 'seated.keepAlive.coGuestAudioDescription',
  },
  audience: {
    mode: 'viewer',
    title: 'seated.keepAlive.audienceTitle',
    message: 'seated.keepAlive.audienceDescription',
  },
} as const;
export type LiveForegroundPart = keyof typeof PARTS;

/** The audio route and the background service belong to the whole phone, which can show two lives. */
const holders = new Map<object, LiveForegroundPart>();
const inTurn = serialQueue();
let shown: LiveForegroundPart | undefined;
let shownIn: AppLocale | undefined;

/** A call has the sound for itself, and takes it away at its end. */
async function takeSound(): Promise<void> {
  if (!shown || isLiveKitCallOverlayActive()) return;
  await callAudio.begin({ isVideo: true, isCalling: false });
  await callAudio.playAloud();
}
async function showNotice(part: LiveForegroundPart): Promise<void> {
  shownIn = language.get();
  const { mode, title, message } = PARTS[part];
  await startLiveMediaForeground('live', { title: t(title), message: t(message), mode });
}
/** The notification follows the app's language; during a call it is the call's. */
async function renewNotice(): Promise<void> {
  if (shown && shownIn !== language.get() && !isLiveKitCallOverlayActive()) await showNotice(shown);
}
language.subscribe(() => void inTurn(renewNotice));
callOverlay.subscribe(() => {
  void inTurn(takeSound);
  void inTurn(renewNotice);
});

async function updateForeground(): Promise<void> {
  const parts = [...holders.values()];
  const wanted = parts.find((part) => PARTS[part].mode === 'publisher') ?? parts[0];
  if (wanted === shown) return;
  const wasQuiet = shown === undefined;
  shown = wanted;
  if (!wanted) {
    if (!isLiveKitCallOverlayActive()) callAudio.end();
    await stopLiveMediaForeground('live');
    return;
  }
  if (wasQuiet) await takeSound();
  await showNotice(wanted);
}

/** Keeps the phone awake, its speaker on and the live running in the background for as long as the user is in it. */
export function holdLiveForeground(part: LiveForegroundPart) {
  const holder = {};
  const become = (next: LiveForegroundPart) => {
    holders.set(holder, next);
    void inTurn(updateForeground);
  };
  become(part);
  return {
    become,
    release() {
      holders.delete(holder);
      void inTurn(updateForeground);
    },
  };
}
