import { AppError } from '@/foundation/errors/appError';
import { TUIChatEngine } from '@/platform/im/engine';

const listeners = new Set<() => void>();

/** Hears of every block and unblock made in the app, once the chat service has taken it. */
export function subscribeBlacklistChanged(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

function notifyBlacklistChanged() {
  for (const listener of [...listeners]) {
    try {
      listener();
    } catch (error) {
      console.warn('[blocklist] listener failed', error);
    }
  }
}

const chat = () => {
  const { chat: known } = TUIChatEngine.getContext();
  if (!known) throw new AppError('offline', undefined, 'IM_NOT_READY');
  return known;
};

export async function blockUser(userID: string): Promise<void> {
  await chat().addToBlacklist({ userIDList: [userID] });
  notifyBlacklistChanged();
}

export async function unblockUser(userID: string): Promise<void> {
  await chat().removeFromBlacklist({ userIDList: [userID] });
  notifyBlacklistChanged();
}

/** Empty while nobody is signed in to the chat service. */
export async function fetchBlacklistUserIds(): Promise<string[]> {
  return (await TUIChatEngine.getContext().chat?.getBlacklist())?.data ?? [];
}

export const isUserBlocked = async (userID: string): Promise<boolean> =>
  userID !== '' && (await fetchBlacklistUserIds()).includes(userID);
