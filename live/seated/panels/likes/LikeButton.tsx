import type { RoomLikes } from './useRoomLikes';

/** The heart of the room, with its count. */
export function LikeButton(_props: { likes: RoomLikes }) {
  return null;
}
