import type { GivenFiles } from './givenFiles.types';
import { toFile } from './pickers.web';

export const onFilesGiven: GivenFiles = (listener) => {
  const take = (event: Event, files: FileList | undefined) => {
    if (!files?.length) return;
    // Else the browser would open the file in the app's place.
    event.preventDefault();
    listener([...files].map(toFile));
  };
  const onPaste = (event: ClipboardEvent) => {
    // A copied piece of a page brings a picture of itself beside its text.
    if (!event.clipboardData?.getData('text/plain')) take(event, event.clipboardData?.files);
  };
  const onDrop = (event: DragEvent) => take(event, event.dataTransfer?.files);
  const onDragOver = (event: DragEvent) => {
    if (event.dataTransfer?.types.includes('Files')) event.preventDefault();
  };
  document.addEventListener('paste', onPaste);
  document.addEventListener('dragover', onDragOver);
  document.addEventListener('drop', onDrop);
  return () => {
    document.removeEventListener('paste', onPaste);
    document.removeEventListener('dragover', onDragOver);
    document.removeEventListener('drop', onDrop);
  };
};
