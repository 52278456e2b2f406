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

/** The live rooms with seats: operations send requests, `liveStates` and events hold the results. */
export interface LiveRooms {
  /** Once `signal` aborts, a request that hasn't left this device is never sent. */
  callAPI(
    request: { api: string; params: Record<string, unknown> },
    signal: AbortSignal,
  ): Promise<NativeLiveApiResponse>;
  /** Hears each firing of an event. Many may hear the same; each ends only itself. */
  addListener(key: LiveStoreListenerKey, callback: (payload: unknown) => void): () => void;
  /** Measures who is speaking until the returned function is called. */
  followSpeakers(): () => void;
}
