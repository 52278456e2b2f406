import { createUploadTask, FileSystemUploadType } from 'expo-file-system/legacy';
import type { UploadFile } from './upload.types';
import { uploadAnswer } from './uploadAnswer';

/** Streams the file from the device's storage, however large it is. */
export const uploadFile: UploadFile = async (upload) => {
  const { uri, url, mimeType, authorization, onProgress } = upload;
  const task = createUploadTask(
    url,
    uri,
    {
      httpMethod: 'POST',
      uploadType: FileSystemUploadType.BINARY_CONTENT,
      headers: { Authorization: authorization, 'Content-Type': mimeType },
    },
    ({ totalBytesSent, totalBytesExpectedToSend }) =>
      onProgress(totalBytesSent / Math.max(1, totalBytesExpectedToSend)),
  );
  // A broken line rejects here; it counts as no answer, so that the send can be tried again.
  const answer = await task.uploadAsync().catch(() => undefined);
  return uploadAnswer(answer?.status ?? 0, answer?.body ?? '');
};
