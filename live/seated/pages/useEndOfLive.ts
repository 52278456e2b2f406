import { useEffect, useEffectEvent } from 'react';
import { t as say, type PlainTextKey } from '@/foundation/i18n/texts';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { useLiveListState } from '@/live/seated/stores/liveListState';

interface Words {
  /** By the reason code of the event. */
  ends: Readonly<Record<number, PlainTextKey>>;
  /** The text when no event comes. */
  lost: PlainTextKey;
  /** The event with the reason may come a moment after the room is gone. */
  graceMs: number;
}
const WORDS: Record<'host' | 'viewer', Words> = {
  host: {
    ends: {
      2: 'seated.anchor.liveForceClosed',
      3: 'live.leave.connectionLost',
      4: 'live.leave.connectionLost',
    },
    lost: 'live.leave.connectionLost',
    graceMs: 1500,
  },
  viewer: {
    ends: { 2: 'seated.audience.liveForceClosed', 4: 'live.leave.disconnected' },
    lost: 'live.leave.disconnected',
    graceMs: 400,
  },
};

interface EndOfLive {
  /** The room is over, or out of reach. */
  isGone: boolean;
  /** The user leaves by themselves, which needs no reason. */
  isLeaving: boolean;
  onOver(): void;
}

/** Tells the user why a live has ended, and leaves its page. */
export function useEndOfLive(part: 'host' | 'viewer', { isGone, isLeaving, onOver }: EndOfLive) {
  const { addLiveListListener } = useLiveListState();
  const { ends, lost, graceMs } = WORDS[part];
  const lose = useEffectEvent((why: PlainTextKey) => {
    if (isLeaving) return;
    showThemedAlert({ message: say(why) });
    onOver();
  });
  useEffect(() => {
    const stops = [
      addLiveListListener('onLiveEnded', ({ reason }) =>
        lose(ends[reason] ?? 'seated.audience.liveEnded'),
      ),
      addLiveListListener('onKickedOutOfLive', () => lose('seated.audience.kickedOut')),
    ];
    return () => stops.forEach((stop) => stop());
  }, [addLiveListListener, ends]);
  useEffect(() => {
    if (!isGone) return undefined;
    const timer = setTimeout(() => lose(lost), graceMs);
    return () => clearTimeout(timer);
  }, [isGone, lost, graceMs]);
}
