import type { ShareImage } from './share.types';

export const shareImage: ShareImage = async (uri, { dialogTitle, mimeType }) => {
  const content = await (await fetch(uri)).blob();
  const type = mimeType ?? content.type;
  const file = new File([content], `vorna.${type.split('/')[1] ?? 'png'}`, { type });
  const request = { title: dialogTitle, files: [file] };
  if (!navigator.canShare?.(request)) throw new Error('This browser can’t share files.');
  await navigator.share(request).catch((error: unknown) => {
    // Closing the dialog is no failure.
    if (!(error instanceof DOMException && error.name === 'AbortError')) throw error;
  });
};
