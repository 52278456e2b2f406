import { View } from 'react-native';
import { LiveChatMessageCard } from '@/chat/kinds/cards/liveCard';
import { ReplayChatMessageCard } from '@/chat/kinds/cards/replayCard';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { HighlightedBody } from './HighlightedBody';
import { findShare } from './shares';

interface PostTextProps {
  body: string;
  numberOfLines?: number;
}

/** What a post says; a live room or a replay that it links to stands below as a card. */
export function PostText({ body, numberOfLines }: PostTextProps) {
  const { theme } = useAppTheme();
  const share = findShare(body);
  const words = share?.words ?? body;
  return (
    <>
      {words.trim() !== '' && (
        <HighlightedBody
          text={words}
          numberOfLines={numberOfLines}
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
