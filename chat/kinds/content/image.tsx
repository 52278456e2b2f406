import { StyleSheet, View } from 'react-native';
import { ChatPicture } from '@/chat/media/ChatPicture';
import { showChatPicture } from '@/chat/media/mediaPreview';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import type { TYPES } from '@/platform/im/constants';
import { bubbleCorners } from '@/chat/kinds/bubble/bubbleShape';
import { usualActions, type ElementProps, type MessageKind } from '@/chat/kinds/messageKind';
import { mediaSize, pictureBox } from '@/chat/kinds/pictureSize';
import { UploadVeil } from '@/chat/kinds/bubble/UploadVeil';

type ImageType = typeof TYPES.MSG_IMAGE;

function ImageElement({ message, joinsPrevious, joinsNext }: ElementProps<ImageType>) {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const content = message.getMessageContent();
  return (
    <View
      role="img"
      aria-label={t('preview.image')}
      style={[
        { overflow: 'hidden', backgroundColor: v9.bgField },
        // The box has the picture's shape; only a very long one is cut, instead of becoming a thread.
        pictureBox(mediaSize(message.ID, content.url, content)),
        bubbleCorners(message, { joinsPrevious, joinsNext }),
      ]}
    >
      <ChatPicture
        source={content.url}
        messageId={message.ID}
        contentFit="cover"
        style={StyleSheet.absoluteFill}
      />
      <UploadVeil message={message} />
    </View>
  );
}

export const imageKind: MessageKind<ImageType> = {
  placement: 'bare',
  Element: ImageElement,
  preview: (_message, t) => t('preview.image'),
  actions: usualActions,
  press: showChatPicture,
};
