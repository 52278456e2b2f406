/*
 * Shows one picture in a modal that is open exactly while a message is given. The owner holds that
 * message and clears it in onClose, which a tap and the modal's own close request both call.
 */
import { Pressable, StyleSheet, useWindowDimensions } from 'react-native';
import { ChatPicture } from '@/chat/media/ChatPicture';
import { mediaColors } from '@/chat/media/mediaColors';
import { useTexts } from '@/foundation/i18n/texts';
import { AppModal } from '@/foundation/ui/layers/AppModal';
import type { TYPES } from '@/platform/im/constants';
import type { ChatMessage } from '@/platform/im/models/messageModels';

interface PreviewImageProps {
  /** Closed without one. */
  message: ChatMessage<typeof TYPES.MSG_IMAGE> | null;
  onClose(): void;
}

/** One picture over the whole screen, no larger than it is; a tap closes it. */
export function PreviewImage({ message, onClose }: PreviewImageProps) {
  return (
    <AppModal visible={message !== null} onRequestClose={onClose}>
      {message && <Picture message={message} onClose={onClose} />}
    </AppModal>
  );
}

/**
 * The intersection with object takes null out of the message's type; the caller mounts this after
 * its own check.
 */
function Picture({ message, onClose }: PreviewImageProps & { message: object }) {
  const t = useTexts();
  const window = useWindowDimensions();
  const { url, width, height } = message.getMessageContent();
  // Each side is limited by itself: in a window of 390 by 844 a picture of 200 by 100 keeps its
  // size, and one of 3000 by 2000 gets a box of 390 by 844. A missing or zero side falls back to
  // the window's.
  const size = {
    width: Math.min(width || window.width, window.width),
    height: Math.min(height || window.height, window.height),
  };
  return (
    <Pressable role="button" aria-label={t('common.close')} onPress={onClose} style={styles.ground}>
      <ChatPicture source={url} messageId={message.ID} style={size} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  ground: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: mediaColors.ground,
  },
});
