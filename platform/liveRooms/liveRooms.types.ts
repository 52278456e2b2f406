/** Which event is meant; without a room it belongs to the whole device. */
export interface LiveStoreListenerKey {
  store: string;
  name: string;
  roomID: string | null;
}

/** 0 is a success; any other code is a failure that `message` describes. */
export interface NativeLiveApiResponse {
  code: number;
  message: string;
  data?: unknown;
}

/** Rooms with seats: operations ask, `liveStates` and events tell what has become of it. */
export interface LiveRooms {
  /** Once `signal` aborts nobody waits any more, and what hasn't left this device never does. */
  callAPI(
    request: { api: string; params: Record<string, unknown> },
    signal: AbortSignal,
  ): Promise<NativeLiveApiResponse>;
  /** Hears each firing of an event. Many may hear the same; each ends only itself. */
  addListener(key: LiveStoreListenerKey, callback: (payload: unknown) => void): () => void;
  /** Who speaks is looked at for as long as somebody wants to know it. */
  followSpeakers(): () => void;
}
