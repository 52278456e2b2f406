import { View } from 'react-native';
import { LiveChatMessageCard } from '@/live/cards/liveCard';
import { ReplayChatMessageCard } from '@/live/cards/replayCard';
import { navigationRef } from '@/foundation/navigation/navigationRef';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { openLiveFromShare } from '@/live/liveRoomRegistry';
import { HighlightedBody } from './HighlightedBody';
import { findShareInText, type SharedLink } from './findShareInText';

interface PostTextProps {
  body: string;
  numberOfLines?: number;
}

const openSharedLive = ({ kind, id, words: title }: SharedLink) =>
  kind === 'live'
    ? openLiveFromShare(id)
    : navigationRef.navigate('ReplayPlayback', { replayId: id, ...(title && { title }) });

/** The text of a post; a live or replay that it links to shows below as a card. */
export function PostText({ body, numberOfLines }: PostTextProps) {
  const { theme } = useAppTheme();
  const share = findShareInText(body);
  const words = share?.words ?? body;
  return (
    <>
      {words.trim() !== '' && (
        <HighlightedBody
          text={words}
          numberOfLines={numberOfLines}
          onPress={share && (() => openSharedLive(share))}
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
