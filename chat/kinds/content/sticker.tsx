import { useTexts } from '@/foundation/i18n/texts';
import type { TYPES } from '@/platform/im/constants';
import { usualActions, type ElementProps, type MessageKind } from '../messageKind';
import { Words } from '../Words';

type StickerType = typeof TYPES.MSG_FACE;

function StickerMessage({ message }: ElementProps<StickerType>) {
  const t = useTexts();
  return <Words message={message}>{t('preview.sticker')}</Words>;
}

export const stickerKind: MessageKind<StickerType> = {
  placement: 'bubble',
  Element: StickerMessage,
  preview: (_message, t) => t('preview.sticker'),
  actions: usualActions,
};
