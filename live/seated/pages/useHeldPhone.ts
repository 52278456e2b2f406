import { useEffect } from 'react';
import { holdPhone, type Part } from '@/live/room/phoneInLive';

/** Keeps the phone awake, loud and in the room, also while another app is in front. */
export function useHeldPhone(part: Part): void {
  useEffect(() => holdPhone(part).release, [part]);
}
