import { appendFile } from '@/platform/files/appendFile';
import { apiError, ApiError } from './apiError';
import { appHeaders, bearer } from './headers';
import { asText, type UnknownRecord } from './records';
import { failureOf, getApiBaseUrl, readAnswer, resultOf, sendJson, withinTime } from './transport';

const UPLOAD_TIMEOUT_MS = 60_000;
const TIMED_OUT = 'upload timeout';
const TYPES: Record<string, string> = { png: 'image/png', webp: 'image/webp', gif: 'image/gif' };

async function formOf(uri: string, fallbackName: string): Promise<FormData> {
  const name = uri.slice(uri.lastIndexOf('/') + 1) || fallbackName;
  const extension = name.slice(name.lastIndexOf('.') + 1).toLowerCase();
  const form = new FormData();
  await appendFile(form, uri, name, TYPES[extension] ?? 'image/jpeg');
  return form;
}

export async function uploadAvatar(token: string, uri: string): Promise<UnknownRecord> {
  const form = await formOf(uri, 'avatar.jpg');
  const headers = appHeaders(token);
  const answer = await sendJson('/api/user/avatar', { method: 'POST', headers, form });
  const { status, isOk, body } = answer;
  if (!isOk) {
    const said = body.message === undefined ? asText(body.error) : undefined;
    throw failureOf(status, body, (t) => t('failure.uploadAvatarStatus', { status }), said);
  }
  return resultOf(answer, 'failure.uploadAvatar');
}

export async function uploadImage(
  token: string,
  uri: string,
  onProgress?: (sent: number, total: number) => void,
): Promise<UnknownRecord> {
  const form = await formOf(uri, 'image.jpg');
  if (onProgress) return uploadWithProgress(token, form, onProgress);
  const answer = await withinTime(UPLOAD_TIMEOUT_MS, TIMED_OUT, (signal) =>
    sendJson('/api/user/upload-image', {
      method: 'POST',
      headers: appHeaders(token),
      form,
      signal,
    }),
  );
  return resultOf(answer, 'failure.uploadImage');
}

/** `fetch` tells nothing of what is on its way; this older request does. */
function uploadWithProgress(
  token: string,
  form: FormData,
  onProgress: (sent: number, total: number) => void,
): Promise<UnknownRecord> {
  return new Promise((resolve, reject) => {
    const request = new XMLHttpRequest();
    request.open('POST', `${getApiBaseUrl()}/api/user/upload-image`);
    for (const [name, value] of Object.entries(bearer(token)))
      request.setRequestHeader(name, value);
    request.timeout = UPLOAD_TIMEOUT_MS;
    request.upload.onprogress = ({ lengthComputable, loaded, total }) => {
      if (lengthComputable) onProgress(loaded, total);
    };
    request.ontimeout = () => reject(new ApiError(0, TIMED_OUT, { errorCode: 'TIMEOUT' }));
    request.onerror = () => reject(apiError(0, 'failure.uploadOffline'));
    request.onload = () => {
      const { status, responseText: text } = request;
      try {
        resolve(resultOf(readAnswer({ status, text }), 'failure.uploadImage'));
      } catch (error) {
        reject(error);
      }
    };
    request.send(form);
  });
}
