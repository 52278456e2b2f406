import { ChatError } from './chatError';
import { ERROR_CODE, TYPES } from '@/platform/im/constants';
import { nameOf } from './drafts';
import type { IMMessage } from '@/platform/im/models/messages';
import type { UploadFile } from './upload.types';

const TRIES = 3;
/** How long an upload waits for a service that is restarting: as long as a text message. */
const UNAVAILABLE_MS = 30_000;
const PAUSE_MS = 3000;

const hasCode = (error: unknown, code: number) => error instanceof ChatError && error.code === code;

export interface AttachmentPost {
  uploadFile: UploadFile;
  /** Base of the service's addresses. */
  api: string;
  authorization: string;
  /** Resolves once there is a connection again. */
  waitForLine(): Promise<unknown>;
}

/**
 * Uploads the file that a message carries, unless that is done already, and puts its lasting address into the payload.
 */
export async function uploadAttachments(
  message: IMMessage,
  post: AttachmentPost,
  onProgress: (share: number) => void,
): Promise<void> {
  const { localFile } = message;
  // A resend after a successful upload has the lasting address already.
  if (!localFile || fileAddress(message) !== localFile.uri) return;
  const upload = async (uri: string, name: string, mimeType: string, tell = onProgress) => {
    const url = `${post.api}/im/files?name=${encodeURIComponent(name)}`;
    const { authorization } = post;
    let triesLeft = TRIES;
    let waitsUntil: number | undefined;
    for (;;) {
      try {
        const sent = await post.uploadFile({ uri, mimeType, url, authorization, onProgress: tell });
        return sent.url;
      } catch (error) {
        if (hasCode(error, ERROR_CODE.UNAVAILABLE)) {
          waitsUntil ??= Date.now() + UNAVAILABLE_MS;
          if (Date.now() + PAUSE_MS > waitsUntil) throw error;
          await new Promise((resolve) => setTimeout(resolve, PAUSE_MS));
        } else {
          triesLeft -= 1;
          if (!hasCode(error, ERROR_CODE.OFFLINE) || triesLeft === 0) throw error;
          await post.waitForLine();
        }
      }
    }
  };
  const file = (mimeType: string) =>
    upload(localFile.uri, nameOf(localFile), localFile.type || mimeType);

  // Each payload is replaced as a whole: models that screens hold keep the local address.
  switch (message.type) {
    case TYPES.MSG_IMAGE: {
      const url = await file('image/jpeg');
      const imageInfoArray = message.payload.imageInfoArray.map((image) => ({ ...image, url }));
      message.payload = { ...message.payload, imageInfoArray };
      return;
    }
    case TYPES.MSG_VIDEO: {
      const { snapshotPath } = localFile;
      // Some thumbnail makers name a bare path.
      const snapshot = snapshotPath?.replace(/^\//, 'file:///');
      const snapshotUrl = snapshot
        ? await upload(snapshot, 'snapshot.jpg', 'image/jpeg', () => undefined)
        : '';
      message.payload = { ...message.payload, snapshotUrl, videoUrl: await file('video/mp4') };
      return;
    }
    case TYPES.MSG_AUDIO:
      message.payload = { ...message.payload, url: await file('audio/mp4') };
      return;
    case TYPES.MSG_FILE:
      message.payload = { ...message.payload, fileUrl: await file('application/octet-stream') };
  }
}

function fileAddress(message: IMMessage): string | undefined {
  switch (message.type) {
    case TYPES.MSG_IMAGE:
      return message.payload.imageInfoArray[0]?.url;
    case TYPES.MSG_VIDEO:
      return message.payload.videoUrl;
    case TYPES.MSG_AUDIO:
      return message.payload.url;
    case TYPES.MSG_FILE:
      return message.payload.fileUrl;
  }
}
