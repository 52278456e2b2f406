import { useState } from 'react';
import { uploadImage } from '@/foundation/api/uploads';
import { t } from '@/foundation/i18n/texts';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { useAction } from '@/foundation/ui/useAction';
import { pickFromAlbum } from '@/platform/media/pickers';

export interface LiveCover {
  /** The address of the uploaded cover. */
  url?: string;
  /** The local picture, shown until it is uploaded. */
  preview?: string;
}

/** Everybody who opens the list loads the cover, so it is made smaller. */
const SMALLER = { edge: 1920, quality: 0.9 };

/** The cover of a live in the list: the user's own picture, and its upload. */
export function useLiveCover() {
  const [cover, setCover] = useState<LiveCover>({});
  const { run, isRunning } = useAction(
    async (uri: string) => {
      setCover((last) => ({ ...last, preview: uri }));
      const { url } = await uploadImage(uri);
      setCover({ url, preview: uri });
    },
    () => {
      // An earlier cover stays in use.
      setCover(({ url }) => ({ url }));
      showThemedAlert({ message: t('live.anchor.coverUploadFailed') });
    },
  );
  const pickAndUpload = async () => {
    const [picture] = await pickFromAlbum({ kinds: ['image'], most: 1, smaller: SMALLER }).catch(
      () => [],
    );
    if (picture) await run(picture.uri);
  };
  return {
    cover,
    isUploading: isRunning,
    pickLiveCover: () => void pickAndUpload(),
    clearLiveCover: () => setCover({}),
  };
}
