/** A person's rights in a room. */
export interface Rights {
  canPublish: boolean;
  /** The devices whose tracks they may publish; both when missing. */
  sources?: readonly ('camera' | 'microphone')[];
  canSubscribe: boolean;
  /** 'likes' allows likes alone; on a separate LiveKit server, it allows nothing. */
  canSendData: boolean | 'likes';
}

export const ALL_RIGHTS: Rights = { canPublish: true, canSubscribe: true, canSendData: true };

export interface Guest {
  id: string;
  name?: string;
  /** Text for the others in the room. */
  metadata?: string;
}

/** The address and token with which an app joins a room. */
export interface Admission {
  wsUrl: string;
  token: string;
}

/** The recording of what one person sends. */
export interface Film {
  /** Stops recording at once. */
  halt(): void;
  /** Ends the recording; resolves once all of it is on the disk. */
  end(): Promise<void>;
}

export interface Presence {
  kind: 'came' | 'left';
  room: string;
  person: string;
}

/** How long people whose connection is lost may take to come back. */
export const ABSENCE_MS = 20_000;

/** Rooms for calls and lives, with sound and pictures: on this machine, or on a separate LiveKit server. */
export interface Rooms {
  /** Lets a guest into a room, which begins with the first one; good until they are removed or the room ends. */
  admit(room: string, guest: Guest, rights?: Rights): Promise<Admission>;
  /**
   * Changes a person's rights at once and until they leave, whatever their token says. Without the right to publish,
   * they lose camera and microphone.
   */
  allow(room: string, guest: Guest, rights: Rights): Promise<void>;
  remove(room: string, person: string): Promise<void>;
  end(room: string): Promise<void>;
  people(room: string): Promise<string[]>;
  /** Reports who comes and leaves; a lost connection counts as left after `ABSENCE_MS`. Returns the way to stop. */
  watch(listener: (presence: Presence) => void): () => void;
  /**
   * Records what a person sends, also after they come back. If the rooms start anew, it goes on at the next path.
   * `takeRoom` fails where the disk has no space for so many more bytes. Missing where the rooms are elsewhere.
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
