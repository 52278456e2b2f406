/** The tapping user's role, and the owner of the seat. */
export interface SeatTap {
  isHost: boolean;
  isOwnSeat: boolean;
  isHostsSeat: boolean;
  /** Another host's room is joined to this one. */
  isMeetingHost: boolean;
}

/**
 * Decides what a tap on a seat opens: the tools for the seat, the person's card, or nothing. While two rooms are
 * linked, a host can't manage the seats of the other room.
 */
export function seatTapOpens(tap: SeatTap): 'tools' | 'card' | null {
  if (tap.isHost) return tap.isOwnSeat || !tap.isMeetingHost ? 'tools' : null;
  if (tap.isOwnSeat) return 'tools';
  return tap.isHostsSeat ? null : 'card';
}
