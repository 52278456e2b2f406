import { useTexts } from '@/foundation/i18n/texts';
import type { TYPES } from '@/platform/im/constants';
import { usualActions, type ElementProps, type MessageKind } from '../messageKind';
import { Words } from '../Words';

type VideoType = typeof TYPES.MSG_VIDEO;

function VideoMessage({ message }: ElementProps<VideoType>) {
  const t = useTexts();
  return <Words message={message}>{t('preview.video')}</Words>;
}

export const videoKind: MessageKind<VideoType> = {
  placement: 'bubble',
  Element: VideoMessage,
  preview: (_message, t) => t('preview.video'),
  actions: usualActions,
};
