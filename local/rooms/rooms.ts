import type { SentPacket } from './forwarding/publishedTrack';

/** What somebody may do in a room. */
export interface Rights {
  canPublish: boolean;
  /** Of what they may publish; both when it is missing. */
  sources?: readonly ('camera' | 'microphone')[];
  canSubscribe: boolean;
  canSendData: boolean;
}

export const ALL_RIGHTS: Rights = { canPublish: true, canSubscribe: true, canSendData: true };

export interface Guest {
  id: string;
  name?: string;
  /** Whatever the others in the room should know. */
  metadata?: string;
}

/** What an app needs to come into a room. */
export interface Admission {
  wsUrl: string;
  token: string;
}

/** What somebody sends to others in a room. */
export interface Said {
  room: string;
  person: string;
  bytes: Uint8Array;
}

export interface Presence {
  kind: 'came' | 'left';
  room: string;
  person: string;
}

/** Where people hear and see each other: on this machine, or on a LiveKit server of somebody's own. */
export interface Rooms {
  /** A room begins with its first guest. What was issued is good until its guest is removed or the room ends. */
  admit(room: string, guest: Guest, rights?: Rights): Promise<Admission>;
  /**
   * Takes effect at once, and until they have left, whatever their ticket says. Who may no longer publish
   * loses camera and microphone.
   */
  allow(room: string, person: string, rights: Rights): Promise<void>;
  remove(room: string, person: string): Promise<void>;
  end(room: string): Promise<void>;
  people(room: string): Promise<string[]>;
  /** Who breaks off counts as gone after 20 seconds. Gives the way to stop watching. */
  watch(listener: (presence: Presence) => void): () => void;
  /**
   * Hands over what somebody sends, as it comes, also after their coming back: for a recording.
   * Missing where the rooms are elsewhere.
   */
  listen?(room: string, person: string, take: (sent: SentPacket) => void): () => void;
  /** Asks, before it is passed on, whether something that somebody sends may be. Missing where the rooms are elsewhere. */
  guard?(mayPass: (said: Said) => boolean): () => void;
  /** Hands over what people send to all others in their rooms. Missing where the rooms are elsewhere. */
  onSaid?(take: (said: Said) => void): () => void;
}
