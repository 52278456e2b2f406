import { StyleSheet, Text, View } from 'react-native';
import { ChatPicture } from '@/chat/media/ChatPicture';
import { useStill } from '@/chat/media/filmStills';
import { mediaColors } from '@/chat/media/mediaColors';
import { showVideo } from '@/chat/media/mediaPreview';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { Icon } from '@/foundation/ui/Icon';
import { formatElapsed } from '@/foundation/time/timeFormat';
import { StoreName, type TYPES } from '@/platform/im/constants';
import { TUIStore } from '@/platform/im/engine';
import type { ChatMessage } from '@/platform/im/models/messageModels';
import { bubbleCorners } from '@/chat/kinds/bubble/bubbleShape';
import { usualActions, type ElementProps, type MessageKind } from '@/chat/kinds/messageKind';
import { mediaSize, pictureBox } from '@/chat/kinds/pictureSize';
import { UploadVeil } from '@/chat/kinds/bubble/UploadVeil';

type VideoType = typeof TYPES.MSG_VIDEO;

/** The message's own poster, else the one made when the film was sent from here. */
function posterOf(message: ChatMessage<VideoType>): string {
  const { url, snapshotUrl } = message.getMessageContent();
  const local = TUIStore.getData(StoreName.CUSTOM, 'localImageAndVideoInfo')?.get(url);
  const poster = snapshotUrl || local?.snapshotPath || '';
  return poster.startsWith('/') ? `file://${poster}` : poster;
}

function VideoElement({ message, joinsPrevious, joinsNext }: ElementProps<VideoType>) {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const { url, second, snapshotWidth, snapshotHeight } = message.getMessageContent();
  const poster = posterOf(message);
  const still = useStill({ messageID: message.ID, url }, poster === '');
  const given = { width: snapshotWidth, height: snapshotHeight };
  return (
    <View
      role="img"
      aria-label={t('preview.video')}
      style={[
        { overflow: 'hidden', backgroundColor: v9.bgField },
        pictureBox(mediaSize(message.ID, url, given)),
        bubbleCorners(message, { joinsPrevious, joinsNext }),
      ]}
    >
      <ChatPicture
        source={poster || still}
        messageId={`${message.ID}:video-poster`}
        contentFit="cover"
        style={StyleSheet.absoluteFill}
      />
      <View pointerEvents="none" style={styles.over}>
        <View style={styles.play}>
          <Icon name="play" size={22} color={mediaColors.text} />
        </View>
      </View>
      {second > 0 && (
        <View pointerEvents="none" style={styles.length}>
          <Text style={styles.lengthText}>{formatElapsed(second)}</Text>
        </View>
      )}
      <UploadVeil message={message} />
    </View>
  );
}

export const videoKind: MessageKind<VideoType> = {
  placement: 'bare',
  Element: VideoElement,
  preview: (_message, t) => t('preview.video'),
  actions: usualActions,
  press(message) {
    const { url } = message.getMessageContent();
    if (url) showVideo({ messageID: message.ID, url, poster: posterOf(message) });
  },
};

const styles = StyleSheet.create({
  over: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
  play: {
    width: 44,
    height: 44,
    paddingLeft: 3,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: mediaColors.shade,
  },
  length: {
    position: 'absolute',
    right: 8,
    bottom: 8,
    paddingHorizontal: 6,
    borderRadius: 8,
    backgroundColor: mediaColors.shade,
  },
  lengthText: { color: mediaColors.text, ...typography.caption },
});
