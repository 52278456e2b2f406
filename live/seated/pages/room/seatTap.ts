/** Who taps whose seat. */
export interface SeatTap {
  isHost: boolean;
  isOwnSeat: boolean;
  isHostsSeat: boolean;
  /** Another host's room is joined to this one. */
  isMeetingHost: boolean;
}

/**
 * What a tap on a seat opens: the tools of whoever sits there, their card, or nothing. While two hosts meet, the
 * seats of the other room are not this host's to rule.
 */
export function seatTapOpens(tap: SeatTap): 'tools' | 'card' | null {
  if (tap.isHost) return tap.isOwnSeat || !tap.isMeetingHost ? 'tools' : null;
  if (tap.isOwnSeat) return 'tools';
  return tap.isHostsSeat ? null : 'card';
}
