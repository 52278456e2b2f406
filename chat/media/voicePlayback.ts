import { latestOnly } from '@/foundation/flow/latestOnly';
import { createStore } from '@/foundation/flow/store';
import { onAccountChange } from '@/foundation/session/perAccount';
import {
  createAudioPlayer,
  playThroughEarpiece,
  type AudioPlayer,
} from '@/platform/media/audioPlayer';
import { downloadAndCacheChatMedia, removeCachedChatMedia } from './chatMediaCache';

export interface VoiceSource {
  messageID: string;
  /** The recording's address as the message carries it. */
  uri: string;
}

/** The voice message that plays, or is being fetched for it. */
export interface VoicePlayback {
  messageID: string;
  isFetching: boolean;
  /** Seconds; the length is 0 while it is unknown. */
  position: number;
  length: number;
}

/** The voice message that is playing. A new one ends the one before. */
export const voicePlayback = createStore<VoicePlayback | null>(null);

const turns = latestOnly();
let player: AudioPlayer | undefined;
let endListening = () => {};
let isAtEar = false;

function endPlayback(): void {
  turns.cancel();
  endListening();
  endListening = () => {};
  voicePlayback.set(null);
  if (!isAtEar) return;
  isAtEar = false;
  playThroughEarpiece(false).catch((error: unknown) =>
    console.warn('[chat] the loudspeaker stays off', error),
  );
}

/** Ends this message's playback, or whichever plays. */
export function stopVoice(messageID = voicePlayback.get()?.messageID): void {
  if (!messageID || voicePlayback.get()?.messageID !== messageID) return;
  player?.stop();
  endPlayback();
}

// Signing out stops the voice message.
onAccountChange(() => stopVoice());

export async function playVoice(
  { messageID, uri }: VoiceSource,
  { atEar = false }: { atEar?: boolean } = {},
): Promise<void> {
  stopVoice();
  if (!uri) return;
  const isNewest = turns.begin();
  voicePlayback.set({ messageID, isFetching: true, position: 0, length: 0 });
  const request = { sourceUri: uri, kind: 'audio', messageId: messageID } as const;
  const copy = (await downloadAndCacheChatMedia(request).catch(() => null)) ?? uri;
  if (!isNewest()) return;
  player ??= createAudioPlayer();
  try {
    isAtEar = atEar;
    await playThroughEarpiece(atEar);
    await player.play(copy).catch((error: unknown) => {
      if (copy === uri || !isNewest()) throw error;
      // A damaged copy is fetched anew next time.
      void removeCachedChatMedia(request);
      return player?.play(uri);
    });
  } catch (error) {
    console.warn('[chat] voice message not played', error);
    if (isNewest()) endPlayback();
    return;
  }
  if (!isNewest()) return;
  voicePlayback.set({ messageID, isFetching: false, position: 0, length: 0 });
  endListening = player.subscribe(({ position, duration, isFinished }) => {
    if (!isNewest()) return;
    if (isFinished) endPlayback();
    else voicePlayback.set({ messageID, isFetching: false, position, length: duration });
  });
}
