import type { WebSocket } from 'ws';
import type { KickType } from '@/platform/im/constants';
import type { ServiceEvent, ServiceFrame } from '@/platform/im/protocol';

/** Changes of conversations are told together, so that a burst of messages costs one update. */
const GATHER_MS = 8;

interface Line {
  socket: WebSocket;
  deviceID: string;
  changedConversations: Set<number>;
  timer?: NodeJS.Timeout;
}

interface LinesOptions {
  revision(): number;
  /** The present state of conversations as this person sees them. */
  describe(user: string, conversations: ReadonlySet<number>): ServiceEvent;
}

export type Lines = ReturnType<typeof createLines>;

/** The phones that are connected right now, one for each person. */
export function createLines(options: LinesOptions) {
  const lines = new Map<string, Line>();

  const send = (line: Line, frame: ServiceFrame) => line.socket.send(JSON.stringify(frame));
  /** Until gathered changes are told, no frame may claim that the phone knows everything. */
  const sendEvent = (line: Line, event: ServiceEvent) =>
    send(line, line.timer ? { event } : { upTo: options.revision(), event });
  const flush = (user: string, line: Line) => {
    line.timer = undefined;
    const changed = line.changedConversations;
    line.changedConversations = new Set();
    sendEvent(line, options.describe(user, changed));
  };
  const forget = (user: string, line: Line) => {
    clearTimeout(line.timer);
    if (lines.get(user) === line) lines.delete(user);
  };

  return {
    isOnline: (user: string) => lines.has(user),

    open(user: string, deviceID: string, socket: WebSocket) {
      const former = lines.get(user);
      if (former && former.socket !== socket) {
        if (former.deviceID !== deviceID) {
          send(former, { event: { type: 'kicked', reason: 'multipleDevice' } });
        }
        forget(user, former);
        former.socket.close();
      }
      const line: Line = { socket, deviceID, changedConversations: new Set() };
      lines.set(user, line);
      socket.once('close', () => forget(user, line));
    },

    close(user: string) {
      const line = lines.get(user);
      if (line) forget(user, line);
    },

    kick(user: string, reason: KickType) {
      const line = lines.get(user);
      if (!line) return;
      send(line, { event: { type: 'kicked', reason } });
      forget(user, line);
      line.socket.close();
    },

    /** `event` is made only for somebody who hears it. */
    tell(user: string, event: () => ServiceEvent | undefined) {
      const line = lines.get(user);
      const news = line && event();
      if (line && news) sendEvent(line, news);
    },

    /** Events that count as known only when the last one has come. */
    tellTogether(user: string, events: readonly ServiceEvent[]) {
      const line = lines.get(user);
      if (!line) return;
      for (const event of events.slice(0, -1)) send(line, { event });
      for (const event of events.slice(-1)) sendEvent(line, event);
    },

    /** Comes before the `tell` of the change itself: only the last frame may say that all is known. */
    conversationChanged(user: string, conversation: number) {
      const line = lines.get(user);
      if (!line) return;
      line.changedConversations.add(conversation);
      line.timer ??= setTimeout(() => flush(user, line), GATHER_MS);
    },

    closeAll() {
      for (const [user, line] of lines) {
        forget(user, line);
        line.socket.close();
      }
    },
  };
}
