import { View } from 'react-native';
import { ChatPicture } from '@/chat/media/ChatPicture';
import { useTexts } from '@/foundation/i18n/texts';
import type { TYPES } from '@/platform/im/constants';
import { usualActions, type ElementProps, type MessageKind } from '@/chat/kinds/messageKind';

type StickerType = typeof TYPES.MSG_FACE;

function StickerFaceElement({ message }: ElementProps<StickerType>) {
  const t = useTexts();
  const { url } = message.getMessageContent();
  if (!url) return null;
  return (
    <View role="img" aria-label={t('preview.sticker')}>
      <ChatPicture source={url} style={{ width: 90, height: 88 }} />
    </View>
  );
}

export const stickerKind: MessageKind<StickerType> = {
  placement: 'bare',
  Element: StickerFaceElement,
  preview: (_message, t) => t('preview.sticker'),
  actions: usualActions,
};
