import type { WebSocket } from 'ws';
import { sendToSocket } from '@/local/api/socketServer';
import type { KickType } from '@/platform/im/constants';
import type { ServiceEvent, ServiceFrame } from '@/platform/im/protocol';

/** Changes of conversations are told together, so that a burst of messages costs one update. */
const GATHER_MS = 8;
/** The delay of updates for large groups and fast-changing lists, where many changes become one event. */
const LATER_MS = 1000;
/** In larger groups, readers get a changed conversation once a second: to describe it costs more than a message. */
const CROWD = 100;
/** Events for many phones are sent in slices of this length, so that other requests are answered in between. */
const SLICE_MS = 2;

interface Connection {
  user: string;
  socket: WebSocket;
  changedConversations: Set<number>;
  timer?: NodeJS.Timeout;
  /** Delayed events by name, each made from the state at the time of sending. */
  later: Map<string, () => ServiceEvent | undefined>;
  laterTimer?: NodeJS.Timeout;
  /** The last revision that the phone knew when its user chose to receive nothing; meanwhile it gets no newer one. */
  heldSince?: number;
  /** Events that are still to be sent, in this order. */
  waiting: (() => readonly ServiceEvent[])[];
}

interface ConnectionsOptions {
  revision(): number;
  /** The present state of conversations as this person sees them. */
  describe(user: string, conversations: ReadonlySet<number>): ServiceEvent;
}

export type Connections = ReturnType<typeof createConnections>;

/** The phones that are connected right now, one for each person. */
export function createConnections(options: ConnectionsOptions) {
  const lines = new Map<string, Connection>();
  const bySocket = new WeakMap<WebSocket, Connection>();
  /** The events of the change that is being told, gathered for each phone and sent together. */
  let gathered: Map<Connection, ServiceEvent[]> | undefined;

  const send = ({ socket }: Connection, frame: ServiceFrame) => sendToSocket(socket, frame);
  /** Only the last frame may say that the phone now knows everything, or a break would lose the rest. */
  const sendAll = (line: Connection, events: readonly ServiceEvent[]) => {
    const isBehind = line.timer || line.laterTimer || line.heldSince !== undefined;
    const lastAt = isBehind ? undefined : events.length - 1;
    events.forEach((event, at) =>
      send(line, at === lastAt ? { upTo: options.revision(), event } : { event }),
    );
  };
  const flush = (line: Connection): ServiceEvent[] => {
    line.timer = undefined;
    const changed = line.changedConversations;
    line.changedConversations = new Set();
    return [options.describe(line.user, changed)];
  };

  /** Connections with waiting events, the longest-waiting first. */
  const due = new Set<Connection>();
  let isPlanned = false;
  const catchUp = (line: Connection) => {
    if (!due.delete(line)) return;
    const events = line.waiting.splice(0).flatMap((make) => make());
    sendAll(line, events);
  };
  const tellSlice = () => {
    const ends = performance.now() + SLICE_MS;
    for (const line of due) {
      catchUp(line);
      if (performance.now() > ends) break;
    }
    if (due.size > 0) planSlice();
  };
  const planSlice = () => {
    if (isPlanned) return;
    isPlanned = true;
    setImmediate(() => {
      isPlanned = false;
      tellSlice();
    });
  };
  const wait = (line: Connection, make: Connection['waiting'][number]) => {
    line.waiting.push(make);
    due.add(line);
  };
  const flushLater = (line: Connection): ServiceEvent[] => {
    line.laterTimer = undefined;
    const events = [...line.later.values()].flatMap((event) => event() ?? []);
    line.later.clear();
    return events;
  };
  const forget = (line: Connection) => {
    due.delete(line);
    clearTimeout(line.timer);
    clearTimeout(line.laterTimer);
    bySocket.delete(line.socket);
    if (lines.get(line.user) === line) lines.delete(line.user);
  };
  const runAll = (news: readonly (() => void)[]) => {
    for (const tell of news) {
      try {
        tell();
      } catch (error) {
        // The change is stored, and the others must hear of it all the same.
        console.error('[im] news not told', error);
      }
    }
  };

  const api = {
    isOnline: (user: string) => lines.has(user),
    /** The user signed in on this socket; undefined after a kick, even while it is still closing. */
    userOf: (socket: WebSocket) => bySocket.get(socket)?.user,

    open(user: string, socket: WebSocket) {
      const former = lines.get(user);
      if (former) {
        forget(former);
        // The phone has given up this socket, whose unread data would stay in memory until it answers.
        if (former.socket !== socket) former.socket.terminate();
      }
      api.close(socket);
      const line: Connection = {
        user,
        socket,
        changedConversations: new Set(),
        later: new Map(),
        waiting: [],
      };
      lines.set(user, line);
      bySocket.set(socket, line);
      socket.once('close', () => forget(line));
    },

    close(socket: WebSocket) {
      const line = bySocket.get(socket);
      if (line) forget(line);
    },

    heldSince: (user: string) => lines.get(user)?.heldSince,
    /** Holds others' messages back from this revision on; undefined lets them through again. */
    hold(user: string, since: number | undefined) {
      const line = lines.get(user);
      if (line) line.heldSince = since;
    },

    /** Tells a phone that has come back that its session is over. */
    refuse(socket: WebSocket, reason: KickType) {
      const frame: ServiceFrame = { event: { type: 'kicked', reason } };
      socket.send(JSON.stringify(frame));
      socket.close();
    },

    kick(user: string, reason: KickType) {
      const line = lines.get(user);
      if (!line) return;
      catchUp(line);
      send(line, { event: { type: 'kicked', reason } });
      forget(line);
      line.socket.close();
    },

    /** Runs the notifications of one change, and sends each phone all of its events together. */
    together(news: readonly (() => void)[]) {
      // A notification has made another change, whose events join those already gathered.
      if (gathered) return runAll(news);
      const mine = (gathered = new Map<Connection, ServiceEvent[]>());
      runAll(news);
      gathered = undefined;
      const ends = performance.now() + SLICE_MS;
      for (const [line, events] of mine) {
        wait(line, () => events);
        // Small audiences get their events at once, also while a crowd is still being told something else.
        if (performance.now() < ends) catchUp(line);
        else planSlice();
      }
    },

    /** Sends an event, which is made only if the user is connected. */
    tell(user: string, event: () => ServiceEvent | undefined) {
      const line = lines.get(user);
      const news = line && event();
      if (line && news) api.tellAll(user, [news]);
    },

    /** Like `tell`, but after `LATER_MS`; a newer event of the same name replaces the waiting one. */
    tellLater(user: string, name: string, event: () => ServiceEvent | undefined) {
      const line = lines.get(user);
      if (!line) return;
      line.later.set(name, event);
      line.laterTimer ??= setTimeout(() => {
        wait(line, () => flushLater(line));
        planSlice();
      }, LATER_MS);
    },

    tellAll(user: string, events: readonly ServiceEvent[]) {
      const line = lines.get(user);
      if (!line) return;
      if (gathered) gathered.set(line, [...(gathered.get(line) ?? []), ...events]);
      else {
        wait(line, () => events);
        catchUp(line);
      }
    },

    /** Sends all waiting events, so that they arrive before the answer to a request. */
    catchUp(user: string) {
      const line = lines.get(user);
      if (line) catchUp(line);
    },

    /** Sends the conversation's new state shortly. `readers`: how many people get the same change. */
    conversationChanged(user: string, conversation: number, readers = 1) {
      const line = lines.get(user);
      if (!line) return;
      if (readers > CROWD) {
        const look = () => options.describe(user, new Set([conversation]));
        return api.tellLater(user, `conversation ${conversation}`, look);
      }
      line.changedConversations.add(conversation);
      line.timer ??= setTimeout(() => {
        wait(line, () => flush(line));
        planSlice();
      }, GATHER_MS);
    },

    /** Closes the connection; the phone connects again and names its last known revision. */
    restart(user: string) {
      const line = lines.get(user);
      if (!line) return;
      forget(line);
      line.socket.close();
    },

    closeAll() {
      for (const user of [...lines.keys()]) api.restart(user);
    },
  };
  return api;
}
