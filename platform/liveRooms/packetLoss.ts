/*
 * Turns the running packet counts of several rooms into shares of loss for the time between two
 * calls. Each call sums the counts by direction, compares the sums with those kept from the call
 * before, and keeps the new ones.
 */
import type { JoinedRoom, PacketCounts } from '@/platform/rooms/rooms.types';

type Count = Awaited<ReturnType<JoinedRoom['traffic']>>;

const add = (one: PacketCounts, other: PacketCounts): PacketCounts => ({
  all: one.all + other.all,
  lost: one.lost + other.lost,
});
const NOTHING: PacketCounts = { all: 0, lost: 0 };

/** The share of lost packets, from 0 to 1. The counts fall when somebody leaves. */
const lossSince = (before: PacketCounts, now: PacketCounts): number => {
  // From 200 packets with 4 lost to 300 with 9 lost, the share is 5 / 100 = 0.05. Without
  // additional packets it is 0, which also avoids a division by zero.
  const all = now.all - before.all;
  return all > 0 ? Math.min(1, Math.max(0, (now.lost - before.lost) / all)) : 0;
};

/** Measures the packets lost since the last call. */
export function createPacketLossMeter() {
  let before: Count = { down: NOTHING, up: NOTHING };
  return async (rooms: readonly JoinedRoom[]) => {
    const counts = await Promise.all(rooms.map((room) => room.traffic()));
    const now = {
      down: counts.map(({ down }) => down).reduce(add, NOTHING),
      up: counts.map(({ up }) => up).reduce(add, NOTHING),
    };
    const losses = {
      downLoss: lossSince(before.down, now.down),
      upLoss: lossSince(before.up, now.up),
    };
    // Not reached if a room's `traffic` fails, so the next call then covers the longer span.
    before = now;
    return losses;
  };
}
