import { subscribeIMReadyOrReconnect } from '@/foundation/chat/chatClient';
import { onNetworkChange } from '@/platform/device/network';

/**
 * Calls `listener` when failed requests should be repeated. A weak network may carry nothing for a while without any
 * event, so a restored connection to the chat service counts, too.
 */
export function onBetterConnection(listener: () => void): () => void {
  const ends = [onNetworkChange(listener), subscribeIMReadyOrReconnect(listener)];
  return () => ends.forEach((end) => end());
}
