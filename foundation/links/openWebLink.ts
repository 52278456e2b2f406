import { AppError } from '@/foundation/errors/appError';
import { attempt } from '@/foundation/ui/attempt';
import { safeOpenUrl } from './externalLinks';

/** Opens a web page from an untrusted address, such as one in a post. */
export async function openWebLink(url: string): Promise<void> {
  await attempt(async () => {
    const isOpen = await safeOpenUrl(url, { webPagesOnly: true });
    if (!isOpen) throw new AppError('failed', 'assets.linkOpenFailed');
  }, 'assets.linkOpenFailed');
}
