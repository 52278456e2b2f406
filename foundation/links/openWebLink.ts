import { AppError } from '@/foundation/errors/appError';
import { attempt } from '@/foundation/ui/attempt';
import { safeOpenUrl } from './externalLinks';

/** Opens a web page whose address somebody else has written. */
export async function openWebLink(url: string): Promise<void> {
  await attempt(async () => {
    const isOpen = await safeOpenUrl(url, { webPagesOnly: true });
    if (!isOpen) throw new AppError('failed', 'assets.linkOpenFailed');
  }, 'assets.linkOpenFailed');
}
