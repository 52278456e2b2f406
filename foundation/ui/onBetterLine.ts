import { subscribeIMReadyOrReconnect } from '@/foundation/chat/chatClient';
import { onNetworkChange } from '@/platform/device/network';

/**
 * When to load again what failed. A weak network may carry nothing for a while without a change that the
 * device would tell.
 */
export function onBetterLine(listener: () => void): () => void {
  const ends = [onNetworkChange(listener), subscribeIMReadyOrReconnect(listener)];
  return () => ends.forEach((end) => end());
}
