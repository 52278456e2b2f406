/** The seat of a guest or the host, with the state and rights of their devices. */
export interface Seat {
  index: number;
  isMicrophoneOn: boolean;
  isCameraOn: boolean;
  /** Their screen is shown in place of what the camera sees. */
  isScreenOn: boolean;
  mayUseMicrophone: boolean;
  mayUseCamera: boolean;
  /** The user's connection has broken, and they may come back. */
  isAway: boolean;
}

/** A viewer's request for a seat. */
export interface Application {
  /** The wished seat; -1 for any. */
  seatIndex: number;
  /** Ends the request when nobody answers. */
  patience: NodeJS.Timeout;
}

export interface ChatLine {
  messageID: string;
  sequence: number;
  sender: object;
  textContent: string;
}

/** A contest of hosts whose rooms are linked. */
export interface Battle {
  readonly id: string;
  /** The room whose host has called for the battle. */
  readonly from: SeatedRoom;
  /** In milliseconds; undefined until somebody has accepted. */
  startedAt?: number;
  /** The points of each room since the battle began. */
  readonly scores: Map<SeatedRoom, number>;
  /** Rooms whose hosts have not answered yet, with the timers that end the requests. */
  readonly asked: Map<SeatedRoom, NodeJS.Timeout>;
}

/** A live room with seats. People are named by their IM user ids. */
export interface SeatedRoom {
  readonly id: string;
  readonly host: string;
  /** The name of its media room; a new live of the same host has another. */
  readonly media: string;
  name: string;
  coverURL: string;
  readonly createTime: number;
  /** The hash of its access code; undefined for public rooms. */
  readonly code: string | undefined;
  readonly people: Set<string>;
  /** Everybody who has ever been here, without the host. */
  readonly seen: Set<string>;
  readonly removed: Set<string>;
  readonly silenced: Set<string>;
  /** People who may moderate the room beside the host. */
  readonly administrators: Set<string>;
  readonly seats: Map<string, Seat>;
  /** Seats on which nobody may sit down. */
  readonly locked: Set<number>;
  readonly applicants: Map<string, Application>;
  /** Viewers whom the host has invited to a seat, with the timers that end the invitations. */
  readonly invited: Map<string, NodeJS.Timeout>;
  /** Rooms whose hosts are asked to link theirs with this one. */
  readonly asked: Map<SeatedRoom, NodeJS.Timeout>;
  readonly linked: Set<SeatedRoom>;
  /** The running battle, or the one that this host has called for. */
  battle: Battle | undefined;
  readonly chat: ChatLine[];
  likes: number;
  messages: number;
  giftCoins: number;
  readonly giftSenders: Set<string>;
}

/** Pushed to phones: a state or a part of one, or an event. `roomID` is null for stores that belong to the device. */
export type ServerPush =
  | { store: string; roomID: string | null; state: Record<string, unknown> }
  | { store: string; roomID: string | null; event: string; payload: Record<string, unknown> }
  /** More lines of a chat. */
  | { roomID: string; lines: ChatLine[] }
  /** The media rooms that a user should join, with the one of their own room first. */
  | { media: { room: string; wsUrl: string; token: string }[] };
