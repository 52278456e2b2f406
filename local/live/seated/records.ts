/** Somebody beside the host, or the host, and what their devices do and may do. */
export interface Seat {
  index: number;
  isMicrophoneOn: boolean;
  isCameraOn: boolean;
  /** Their screen is shown in place of what the camera sees. */
  isScreenOn: boolean;
  mayUseMicrophone: boolean;
  mayUseCamera: boolean;
  /** Their line has broken, and they may come back. */
  isAway: boolean;
}

/** Of a viewer for a seat. */
export interface Application {
  /** Where they would like to sit; -1 for anywhere. */
  seatIndex: number;
  /** Ends it unanswered. */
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
  /** Whoever has called for it. */
  readonly from: SeatedRoom;
  /** In milliseconds; undefined until somebody has accepted. */
  startedAt?: number;
  /** What each of them has been given since it began. */
  readonly scores: Map<SeatedRoom, number>;
  /** Who has not answered yet, with the end of their patience. */
  readonly asked: Map<SeatedRoom, NodeJS.Timeout>;
}

/** People are named by their chat service's ids. */
export interface SeatedRoom {
  readonly id: string;
  readonly host: string;
  /** Its room for pictures and sound; a new live of the same host has another. */
  readonly media: string;
  name: string;
  coverURL: string;
  readonly createTime: number;
  /** What keeps its door, if anything: the hash of its access code. */
  readonly code: string | undefined;
  readonly people: Set<string>;
  /** Everybody who has ever been here, without the host. */
  readonly seen: Set<string>;
  readonly removed: Set<string>;
  readonly silenced: Set<string>;
  /** They keep order for the host. */
  readonly administrators: Set<string>;
  readonly seats: Map<string, Seat>;
  /** Seats on which nobody may sit down. */
  readonly locked: Set<number>;
  readonly applicants: Map<string, Application>;
  /** Viewers whom the host has asked to sit down, with the end of their patience. */
  readonly invited: Map<string, NodeJS.Timeout>;
  /** Rooms whose hosts are asked to link theirs with this one. */
  readonly asked: Map<SeatedRoom, NodeJS.Timeout>;
  readonly linked: Set<SeatedRoom>;
  /** The one that runs, or that its host has called for. */
  battle: Battle | undefined;
  readonly chat: ChatLine[];
  likes: number;
  messages: number;
  giftCoins: number;
  readonly giftSenders: Set<string>;
}

/** What people get to hear: a state or a part of one, or an event. Without a room it is about their device. */
export type ServerPush =
  | { store: string; roomID: string | null; state: Record<string, unknown> }
  | { store: string; roomID: string | null; event: string; payload: Record<string, unknown> }
  /** More lines of a chat. */
  | { roomID: string; lines: ChatLine[] }
  /** The rooms with pictures and sound in which somebody belongs, their own first. */
  | { media: { room: string; wsUrl: string; token: string }[] };
