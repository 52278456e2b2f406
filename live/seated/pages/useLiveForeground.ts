import { useEffect } from 'react';
import { holdLiveForeground, type LiveForegroundPart } from '@/live/room/liveForeground';

/** Keeps the phone awake, loud and in the room, also while another app is in front. */
export function useLiveForeground(part: LiveForegroundPart): void {
  useEffect(() => holdLiveForeground(part).release, [part]);
}
