export interface RoomLikes {
  count: number;
  /** A tap on the heart, or two on the picture. */
  like(): void;
  /** For `LiveLikeBurst`, which draws them; a host shows it without the button. */
  onHeart(listener: () => void): () => void;
}

export function useRoomLikes(_liveID: string): RoomLikes {
  return { count: 0, like: () => undefined, onHeart: () => () => undefined };
}
