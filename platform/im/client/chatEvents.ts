import type { IMChatEvent, IMChatEvents } from './chat.types';

export type EmitChatEvent = <E extends IMChatEvent>(event: E, news: IMChatEvents[E]) => void;

/** The event listeners of one chat session. */
export function createChatEvents() {
  const listeners = new Map<IMChatEvent, Set<(event: never) => void>>();
  const emit: EmitChatEvent = (event, news) => {
    for (const listener of [...(listeners.get(event) ?? [])]) {
      try {
        (listener as (event: typeof news) => void)(news);
      } catch (error) {
        // The other listeners are still called. The error is thrown afterwards, so that it is reported.
        queueMicrotask(() => {
          throw error;
        });
      }
    }
  };
  return {
    emit,
    on<E extends IMChatEvent>(event: E, listener: (event: IMChatEvents[E]) => void): void {
      const known = listeners.get(event) ?? new Set();
      listeners.set(event, known.add(listener));
    },
    off<E extends IMChatEvent>(event: E, listener: (event: IMChatEvents[E]) => void): void {
      listeners.get(event)?.delete(listener);
    },
  };
}

export type ChatEvents = ReturnType<typeof createChatEvents>;
