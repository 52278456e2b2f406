import { t, type PlainTextKey } from '@/foundation/i18n/texts';
import { showToast } from '@/foundation/ui/toasts/toasts';

const tell = (key: PlainTextKey) => () => showToast({ type: 'error', text1: t(key) });

/** Whoever can't be seen or heard has to know it: the picture and the room look the same. */
export const tellOfCamera = tell('live.anchor.cameraPermission');
export const tellOfMicrophone = tell('live.anchor.microphonePermission');
