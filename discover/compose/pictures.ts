import type { DraftPicture } from '@/discover/publishing/publish';
import { errorDetail } from '@/foundation/errors/errorText';
import { t } from '@/foundation/i18n/texts';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { pickFromAlbum, takeWithCamera, withMediaFacts } from '@/platform/media/pickers';

export const MOST_PICTURES = 9;
/** As large as any screen shows them. */
const SMALLER = { edge: 2048, quality: 0.8 };

/** Photos to add; none when the user gives up. */
export async function addPictures(
  from: 'album' | 'camera',
  known: readonly DraftPicture[],
): Promise<DraftPicture[]> {
  const most = MOST_PICTURES - known.length;
  if (most <= 0) return [];
  try {
    const chosen =
      from === 'album'
        ? await pickFromAlbum({ kinds: ['image'], most, smaller: SMALLER })
        : await takeWithCamera('image', { smaller: SMALLER, isKept: true });
    if (chosen === 'refused') {
      showThemedAlert({ message: t('media.needsCamera') });
      return [];
    }
    return await Promise.all(chosen.slice(0, most).map(withMediaFacts));
  } catch (error) {
    const title = t(from === 'album' ? 'discover.albumFailed' : 'discover.cameraFailed');
    showThemedAlert({ title, message: errorDetail(error) });
    return [];
  }
}
