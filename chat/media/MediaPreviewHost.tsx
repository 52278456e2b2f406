import { useStore } from '@/foundation/flow/store';
import { AppModal } from '@/foundation/ui/layers/AppModal';
import { closePreview, mediaPreview } from './mediaPreview';
import { ImagePreviewSession } from './ImagePreviewSession';
import { VideoPreview } from './VideoPreview';

/** Shows the picture or film that was opened last, over every screen. Mounted once. */
export function MediaPreviewHost() {
  const shown = useStore(mediaPreview);
  return (
    <AppModal visible={shown !== null} onRequestClose={closePreview}>
      {shown && 'video' in shown && <VideoPreview video={shown.video} onClose={closePreview} />}
      {shown && 'pictures' in shown && (
        <ImagePreviewSession
          pictures={shown.pictures}
          initialIndex={shown.index}
          author={shown.watermark?.name}
          onClose={closePreview}
        />
      )}
    </AppModal>
  );
}
