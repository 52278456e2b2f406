import { View } from 'react-native';
import { LiveChatMessageCard } from '@/live/cards/liveCard';
import { ReplayChatMessageCard } from '@/live/cards/replayCard';
import { navigationRef } from '@/foundation/navigation/navigationRef';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { openLiveFromShare } from '@/live/openLive';
import { HighlightedBody } from './HighlightedBody';
import { beginningOf } from './beginningOf';
import { findShare, type Share } from './shares';

interface PostTextProps {
  body: string;
  /** Among other posts a long one shows how it begins. */
  isBeginning?: boolean;
}

const openShare = ({ kind, id, words: title }: Share) =>
  kind === 'live'
    ? openLiveFromShare(id)
    : navigationRef.navigate('ReplayPlayback', { replayId: id, ...(title && { title }) });

/** What a post says; a live room or a replay that it links to stands below as a card. */
export function PostText({ body, isBeginning }: PostTextProps) {
  const { theme } = useAppTheme();
  const share = findShare(body);
  const words = share?.words ?? body;
  const beginning = isBeginning ? beginningOf(words) : undefined;
  return (
    <>
      {words.trim() !== '' && (
        <HighlightedBody
          text={beginning ?? words}
          isCut={beginning !== undefined}
          onPress={share && (() => openShare(share))}
          style={commonStylesFor(theme).bodyText}
        />
      )}
      {share && (
        <View>
          {share.kind === 'live' ? (
            <LiveChatMessageCard
              payload={{ elemType: 'live', sessionId: share.id, title: words }}
            />
          ) : (
            <ReplayChatMessageCard
              payload={{ elemType: 'replay', replayId: share.id, title: words }}
            />
          )}
        </View>
      )}
    </>
  );
}
