/** What somebody may do in a room. */
export interface Rights {
  canPublish: boolean;
  /** Of what they may publish; both when it is missing. */
  sources?: readonly ('camera' | 'microphone')[];
  canSubscribe: boolean;
  /** Where the rooms are elsewhere, likes alone are nothing at all. */
  canSendData: boolean | 'likes';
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

/** What somebody sends is written down. */
export interface Film {
  /** Nothing more is written. */
  halt(): void;
  /** Done once all of it is on the disk. */
  end(): Promise<void>;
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
   * Films what somebody sends, also after their coming back. Should the rooms have to begin anew, the film goes on at the
   * next path. `takeRoom` fails where there is no room for so many bytes more. Missing where the rooms are elsewhere.
   */
  film?(
    room: string,
    person: string,
    nextPath: () => string,
    takeRoom: (bytes: number) => void,
  ): Film;
  /** Tells how often people in a room have liked what they see. Missing where the rooms are elsewhere. */
  onLiked?(take: (room: string, likes: number) => void): () => void;
}
