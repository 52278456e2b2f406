import { StackActions, useFocusEffect, useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { useCallback, type ReactNode } from 'react';
import { readyReplaysQuery } from '@/foundation/api/live/replays';
import { useEngineData } from '@/foundation/chat/useEngineData';
import { useStore } from '@/foundation/flow/store';
import { language } from '@/foundation/i18n/language';
import { timeZone, today } from '@/foundation/time/present';
import { StoreName } from '@/platform/im/constants';
import { ReplayGrid } from './ReplayGrid';
import { fromApiReplay, type ReplayViewModel } from './replay';

interface ReadyReplaysProps {
  most: number;
  /** The replay that is already open, which is left out. */
  besides?: string;
  /** Shown above the replays, if there are any. */
  heading?: ReactNode;
}

/** The replays that everybody can watch. */
export function ReadyReplays({ most, besides, heading }: ReadyReplaysProps) {
  const locale = useStore(language);
  const day = useStore(today);
  const zone = useStore(timeZone);
  const navigation = useNavigation();
  const { data = [], refetch } = useQuery(readyReplaysQuery);
  // The replay that was open may have turned out to be gone.
  useFocusEffect(useCallback(() => void refetch({ cancelRefetch: false }), [refetch]));
  const blocked = useEngineData(StoreName.FRIEND, 'blacklist');
  const others = data
    .filter(({ replayId }) => replayId !== besides)
    .map((record) => fromApiReplay(record, {}, locale, day, zone))
    .filter(
      ({ status, anchorImUserId }) => status === 'ready' && !blocked.includes(anchorImUserId ?? ''),
    );
  const openReplay = ({ replayId, title, status }: ReplayViewModel) =>
    navigation.dispatch(StackActions.push('ReplayPlayback', { replayId, title, status }));
  if (others.length === 0) return null;
  return (
    <>
      {heading}
      <ReplayGrid replays={others.slice(0, most)} onOpen={openReplay} />
    </>
  );
}
