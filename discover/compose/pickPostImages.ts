import type { PickedImage } from '@/discover/publishing/postPublishPipeline';
import { t } from '@/foundation/i18n/texts';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { attempt, explainFailure } from '@/foundation/ui/attempt';
import { pickFromAlbum, takeWithCamera, withMediaFacts } from '@/platform/media/pickers';

export const MAX_POST_IMAGES = 9;
/** As large as any screen shows them. */
const IMAGE_RESIZE = { edge: 2048, quality: 0.8 };

/** Photos to add; none when the user gives up. */
export async function pickPostImages(
  from: 'album' | 'camera',
  alreadyChosen: readonly PickedImage[],
): Promise<PickedImage[]> {
  const most = MAX_POST_IMAGES - alreadyChosen.length;
  if (most <= 0) return [];
  const pick = async () => {
    const chosen =
      from === 'album'
        ? await pickFromAlbum({ kinds: ['image'], most, smaller: IMAGE_RESIZE })
        : await takeWithCamera('image', { smaller: IMAGE_RESIZE, isKept: true });
    if (chosen === 'refused') {
      showThemedAlert({ message: t('media.needsCamera') });
      return [];
    }
    if (chosen.length > most) {
      showThemedAlert({ message: t('chatMoreAlerts.reportImagesLimit', { max: MAX_POST_IMAGES }) });
    }
    return Promise.all(chosen.slice(0, most).map(withMediaFacts));
  };
  const failed = from === 'album' ? 'discover.albumFailed' : 'discover.cameraFailed';
  return (await attempt(pick, explainFailure(failed))) ?? [];
}
