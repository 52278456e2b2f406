/*
 * Posts a file's bytes with XMLHttpRequest, whose upload events give the progress, and settles
 * with what `uploadAnswer` makes of the reply.
 */
import type { UploadFile } from './upload.types';
import { uploadAnswer } from './uploadAnswer';

export const uploadFile: UploadFile = async (upload) => {
  const { uri, url, mimeType, authorization, onProgress } = upload;
  const bytes = await (await fetch(uri)).blob();
  return new Promise((resolve, reject) => {
    const request = new XMLHttpRequest();
    request.open('POST', url);
    request.setRequestHeader('Authorization', authorization);
    request.setRequestHeader('Content-Type', mimeType);
    request.upload.onprogress = ({ loaded, total }) => onProgress(loaded / Math.max(1, total));
    // Fires after failures too: a broken line leaves status 0, for which `uploadAnswer` throws the
    // OFFLINE code.
    request.onloadend = () => {
      try {
        resolve(uploadAnswer(request.status, request.responseText));
      } catch (error) {
        reject(error);
      }
    };
    request.send(bytes);
  });
};
