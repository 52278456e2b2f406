import type { JoinedRoom, VideoReceiverStats } from '@/platform/rooms/rooms.types';

const EVERY_MS = 5000;
/** Two counts that are closer together give no rate. */
const LEAST_S = 0.2;

const shown = (value: number | undefined) => value ?? '-';

/** A line for the log about the received video, to diagnose bad calls. */
export function formatCallLinkStats(now: VideoReceiverStats, before?: VideoReceiverStats): string {
  const { at, bytes, lost, width = 0, height = 0, jitterS } = now;
  const seconds = before ? (at - before.at) / 1000 : 0;
  const rate =
    bytes !== undefined && seconds > LEAST_S
      ? Math.round(((bytes - (before?.bytes ?? 0)) * 8) / seconds / 1000)
      : undefined;
  const newlyLost = before && lost !== undefined ? lost - (before.lost ?? 0) : undefined;
  return [
    `${width}x${height}`,
    `${shown(rate)}kbps`,
    `lost+${shown(newlyLost)}`,
    `nack=${shown(now.asksForPackets)}`,
    `pli=${shown(now.asksForPictures)}`,
    `jitterMs=${jitterS === undefined ? '-' : Math.round(jitterS * 1000)}`,
  ].join(' ');
}

/** Logs the quality of received videos. Returns a function that stops it. */
export function logCallLinkStats(room: JoinedRoom): () => void {
  let before: VideoReceiverStats | undefined;
  const logReceiverStats = async () => {
    for (const reception of await room.videoReceiverStats()) {
      console.info('[LiveKitCall][rx]', formatCallLinkStats(reception, before));
      before = reception;
    }
  };
  const timer = setInterval(
    () =>
      void logReceiverStats().catch((error: unknown) =>
        console.warn('[LiveKitCall][rx] stats', error),
      ),
    EVERY_MS,
  );
  return () => clearInterval(timer);
}
