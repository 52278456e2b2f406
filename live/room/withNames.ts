import { batchLookups } from '@/foundation/flow/batchLookups';
import { createStore } from '@/foundation/flow/store';
import { waitUntil } from '@/foundation/flow/waitUntil';
import { queryClient } from '@/foundation/query/queryClient';
import type { JoinedRoom, RoomState } from '@/platform/rooms/rooms.types';
import { userProfilesQuery } from '@/social/profile/userProfilesQuery';

const PATIENCE_MS = 3000;
/** A busy room changes all the time, and would ask as often. */
const AGAIN_MS = 10_000;

const findPerson = batchLookups((ids) => queryClient.fetchQuery(userProfilesQuery(ids)), {
  milliseconds: 50,
  most: 100,
});

/**
 * A room in which people without a name get that of their profile. What somebody says of themselves doesn't count, since
 * it could be another's name.
 */
export function withNames(connection: JoinedRoom): JoinedRoom {
  /** By id; empty where there is no name, or none yet. */
  const found = new Map<string, string>();
  const named = (state: RoomState): RoomState => {
    if (found.size === 0) return state;
    const others = state.others.map((one) =>
      one.name ? one : { ...one, name: found.get(one.id) ?? '' },
    );
    return { ...state, others };
  };
  const now = createStore(connection.now.get());
  const update = () => {
    const state = connection.now.get();
    for (const { id, name } of state.others) if (!name && !found.has(id)) void find(id);
    now.set(named(state));
  };
  async function find(id: string): Promise<void> {
    found.set(id, '');
    try {
      const person = await findPerson(id);
      // People without a name are called by their id there.
      if (!person || person.name === id) return;
      found.set(id, person.name);
      now.set(named(connection.now.get()));
    } catch (error) {
      console.warn('[LiveKitLive] name', error);
      setTimeout(() => {
        found.delete(id);
        // Who has left needs no more names.
        if (connection.now.get().connectionState !== 'gone') update();
      }, AGAIN_MS);
    }
  }
  connection.now.subscribe(update);
  update();
  return { ...connection, now };
}

export const nameOf = ({ now }: Pick<JoinedRoom, 'now'>, id: string): string | undefined =>
  now.get().others.find((one) => one.id === id)?.name || undefined;

/** Waits a moment for the name of somebody who has just come. */
export const findName = (room: Pick<JoinedRoom, 'now'>, id: string): Promise<string | undefined> =>
  waitUntil(() => nameOf(room, id), room.now.subscribe, PATIENCE_MS);
