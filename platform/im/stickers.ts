import { serviceAddress } from '@/platform/config/serviceAddress';

/** Where the pictures of the sticker groups are. */
export function stickerBaseUrl(): string {
  return `${serviceAddress().api}/stickers/`;
}

/** The picture of a sticker, named by its key or by a whole address. */
export function stickerUrl(data: string): string {
  if (!data || /^(https?|file|data|blob):/i.test(data)) return data;
  return stickerBaseUrl() + encodeURIComponent(data.endsWith('.png') ? data : `${data}@2x.png`);
}
