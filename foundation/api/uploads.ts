import * as z from 'zod/mini';
import { filledText } from '@/foundation/schemas/schemas';
import { appendFile } from '@/platform/files/appendFile';
import { api } from './client';

const LIMIT_MS = 60_000;
const TYPES: Record<string, string> = { png: 'image/png', webp: 'image/webp', gif: 'image/gif' };

async function formOf(uri: string, fallbackName: string): Promise<FormData> {
  const name = uri.slice(uri.lastIndexOf('/') + 1) || fallbackName;
  const extension = name.slice(name.lastIndexOf('.') + 1).toLowerCase();
  const form = new FormData();
  await appendFile(form, uri, name, TYPES[extension] ?? 'image/jpeg');
  return form;
}

/** A picture counts as uploaded only if the answer has its address. */
export const uploadAvatar = async (uri: string) =>
  api.post('/api/user/avatar', await formOf(uri, 'avatar.jpg'), {
    read: z.object({ profileImage: filledText }),
    failed: 'failure.uploadAvatar',
    tellsStatus: true,
    limitMs: LIMIT_MS,
  });

export const uploadImage = async (
  uri: string,
  onProgress?: (sent: number, total: number) => void,
) =>
  api.post('/api/user/upload-image', await formOf(uri, 'image.jpg'), {
    read: z.object({ url: filledText }),
    failed: 'failure.uploadImage',
    limitMs: LIMIT_MS,
    onProgress,
  });
