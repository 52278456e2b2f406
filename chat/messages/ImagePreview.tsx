import { Image } from 'expo-image';
import { StyleSheet, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { saveImageToAlbum, SaveImageError } from '@/foundation/media/images';
import { AppModal } from '@/foundation/ui/AppModal';
import { Icon } from '@/foundation/ui/Icon';
import { useModalSafeAreaTop } from '@/foundation/ui/safeArea';
import { Tappable } from '@/foundation/ui/Tappable';
import { showToast } from '@/foundation/ui/toasts';
import { TYPES } from '@/platform/im/constants';
import type { MessageModel } from '@/platform/im/models';

interface ImagePreviewProps {
  messages: readonly MessageModel[];
  shown: string | null;
  onShow(messageID: string): void;
  onClose(): void;
}

const pictureOf = (message: MessageModel | undefined) =>
  message?.type === TYPES.MSG_IMAGE && !message.isRevoked ? message.getMessageContent() : undefined;

/** One picture of the chat over the whole screen, the others beside it. */
export function ImagePreview({ messages, shown, onShow, onClose }: ImagePreviewProps) {
  const t = useTexts();
  const top = useModalSafeAreaTop();
  const pictures = shown ? messages.filter(pictureOf) : [];
  const at = pictures.findIndex(({ ID }) => ID === shown);
  const content = pictureOf(pictures[at]);
  if (!content) return null;

  const save = async () => {
    try {
      await saveImageToAlbum(content.url);
      showToast({ type: 'success', text1: t('imagePreview.saveSuccess') });
    } catch (error) {
      const isDenied = error instanceof SaveImageError && error.code === 'permission_denied';
      const key = isDenied ? 'common.photoLibraryPermissionDenied' : 'imagePreview.saveFailed';
      showToast({ type: 'error', text1: t(key) });
    }
  };
  const step = (by: number) => {
    const next = pictures[at + by];
    if (next) onShow(next.ID);
  };
  return (
    <AppModal visible onRequestClose={onClose}>
      <View style={styles.ground}>
        <Tappable aria-label={t('common.close')} style={styles.fill} onPress={onClose}>
          <Image source={content.url} contentFit="contain" style={styles.fill} />
        </Tappable>
        <Tappable
          aria-label={t('common.close')}
          onPress={onClose}
          style={[styles.button, { top: top + 8, left: 12 }]}
        >
          <Icon name="close" color="#FFFFFF" />
        </Tappable>
        <Tappable
          aria-label={t('imagePreview.saveImage')}
          onPress={() => void save()}
          style={[styles.button, { top: top + 8, right: 12 }]}
        >
          <Icon name="download-outline" color="#FFFFFF" />
        </Tappable>
        {at > 0 && (
          <Tappable aria-label="‹" onPress={() => step(-1)} style={[styles.button, styles.left]}>
            <Icon name="chevron-back" color="#FFFFFF" />
          </Tappable>
        )}
        {at < pictures.length - 1 && (
          <Tappable aria-label="›" onPress={() => step(1)} style={[styles.button, styles.right]}>
            <Icon name="chevron-forward" color="#FFFFFF" />
          </Tappable>
        )}
      </View>
    </AppModal>
  );
}

const styles = StyleSheet.create({
  ground: { flex: 1, backgroundColor: '#000000' },
  fill: { flex: 1 },
  button: {
    position: 'absolute',
    width: 44,
    height: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(0,0,0,0.4)',
  },
  left: { left: 8, top: '48%' },
  right: { right: 8, top: '48%' },
});
