import { createStore } from '@/foundation/flow/store';
import type { Picture } from '@/platform/rooms/rooms.types';
import type { LiveRooms } from './liveRooms.types';

export interface ShownPicture {
  picture: Picture;
  isMirrored: boolean;
}

/** Who can be seen just now, by their user id. */
export const liveRoomPictures = createStore<ReadonlyMap<string, ShownPicture>>(new Map());

export const liveRooms: LiveRooms = {
  callAPI: async ({ api }) => ({ code: -1, message: `${api} is not there yet` }),
  addListener: () => () => undefined,
};
