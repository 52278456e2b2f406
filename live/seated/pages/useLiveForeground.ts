import { useEffect } from 'react';
import { holdLiveForeground, type LiveForegroundPart } from '@/live/room/liveForeground';

/** Keeps the phone awake, its speaker on and the room running, also while another app is in front. */
export function useLiveForeground(part: LiveForegroundPart): void {
  useEffect(() => holdLiveForeground(part).release, [part]);
}
