import { stopVoice } from '@/chat/media/voicePlayback';
import { latestOnly } from '@/foundation/flow/latestOnly';
import { serialQueue } from '@/foundation/flow/serialQueue';
import { createStore, type Store } from '@/foundation/flow/store';
import { t } from '@/foundation/i18n/texts';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { attempt } from '@/foundation/ui/attempt';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { vibrate } from '@/platform/device/haptics';
import type { PickedFile } from '@/platform/media/pickers.types';
import { createVoiceRecorder } from '@/platform/media/voiceRecorder';
import { nextHold, type Hold, type HoldEvent, type HoldOrder } from './hold';

const SHORTEST_MS = 1000;
/** From here on each second is felt. */
const NEARLY_FULL_MS = 50_000;

const LEVEL_BARS = 26;
const QUIET = 0.22;
const quiet = (): readonly number[] => Array.from({ length: LEVEL_BARS }, () => QUIET);
/** The loudness of a voice from 0.1 to 1, for a level in dB. */
const loudness = (level: number) => Math.max(0.1, Math.min(1, (level + 55) / 55));

export interface VoiceRecordSession {
  hold: Store<Hold>;
  /** The last moments of the recording, the newest at the end. */
  levels: Store<readonly number[]>;
  dispatch(event: HoldEvent): void;
}

const recorder = createVoiceRecorder();
/** There is only one microphone: the next recording waits until the last one has released it. */
const enqueue = serialQueue();

/** Records while a button is held; `send` gets recordings that are long enough, and tells whether they were sent. */
export function createVoiceRecordSession(
  send: (recording: PickedFile) => Promise<boolean>,
): VoiceRecordSession {
  const hold = createStore<Hold>({ phase: 'rest' });
  const levels = createStore(quiet());
  const starts = latestOnly();
  let stopListening: (() => void) | undefined;

  const dispatch = (event: HoldEvent) => {
    const [next, order] = nextHold(hold.get(), event);
    hold.set(next);
    if (order) orders[order]();
  };

  /** Whether the microphone is open for this hold, which may have ended before it was. */
  const openRecorder = () => {
    const isNewest = starts.begin();
    const isWanted = () => isNewest() && hold.get().phase === 'starting';
    return enqueue(async () => {
      if (!isWanted()) return false;
      // A voice message that plays would be heard in the recording.
      stopVoice();
      await recorder.start();
      if (isWanted()) return true;
      await recorder.stop();
      return false;
    });
  };

  const startVoiceRecord = async () => {
    const isOpen = await attempt(openRecorder, 'voice.notStarted');
    if (isOpen === undefined) dispatch({ type: 'notStarted' });
    if (!isOpen) return;
    let second = 0;
    stopListening = recorder.subscribe(({ position, level }) => {
      levels.set((shown) => [...shown.slice(1), loudness(level)]);
      const isNextSecond = Math.floor(position / 1000) > second;
      second = Math.floor(position / 1000);
      if (isNextSecond && position >= NEARLY_FULL_MS) vibrate(40);
      dispatch({ type: 'progress', position });
    });
    dispatch({ type: 'started' });
  };

  const stop = () => {
    stopListening?.();
    levels.set(quiet());
    return enqueue(recorder.stop);
  };

  const stopVoiceRecordAndSend = async (isAtLimit: boolean) => {
    await attempt(async () => {
      const recording = await stop();
      if ((recording.duration ?? 0) < SHORTEST_MS) {
        showToast({ type: 'info', text1: t('voice.tooShort') });
      } else if ((await send(recording)) && isAtLimit) {
        showThemedAlert({ message: t('voice.limitReached') });
      }
    }, 'voice.notSent');
  };

  const orders: Record<HoldOrder, () => void> = {
    start: () => void startVoiceRecord(),
    send: () => void stopVoiceRecordAndSend(false),
    sendAtLimit() {
      vibrate(80);
      void stopVoiceRecordAndSend(true);
    },
    discard: () => void stop().catch(() => undefined),
  };
  return { hold, levels, dispatch };
}
