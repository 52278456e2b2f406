import { useEffect, useRef, useState } from 'react';
import { StyleSheet } from 'react-native';
import { SVGAAnimationView } from '@/platform/animations/SVGAAnimationView';
import type { SVGAAnimationHandle } from '@/platform/animations/SVGAAnimationView.types';
import { giftFiles } from './giftFiles';
import { queueGift, type WaitingGift } from './queueGift';
import { useReceivedGifts } from './useReceivedGifts';

/** As many gifts as play within a minute. */
const MOST_WAITING = 20;

/** Plays the animations of a room's gifts over the whole room, one after the other. */
export function GiftAnimations({ liveID }: { liveID: string }) {
  const view = useRef<SVGAAnimationHandle>(null);
  /** The first of them plays. */
  const [waiting, setWaiting] = useState<readonly WaitingGift[]>([]);
  useReceivedGifts(liveID, ({ gift, sender }) => {
    const { animation: url } = giftFiles(gift);
    const next = { url, giver: sender.userID };
    if (url) setWaiting((before) => queueGift(before, next, MOST_WAITING));
  });
  const [first] = waiting;
  useEffect(() => {
    if (first) view.current?.startAnimation(first.url);
  }, [first]);
  return (
    <SVGAAnimationView
      ref={view}
      style={StyleSheet.absoluteFill}
      onFinished={() => setWaiting((before) => before.slice(1))}
    />
  );
}
