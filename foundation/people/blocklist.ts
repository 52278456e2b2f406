import { AppError } from '@/foundation/errors/appError';
import { TUIChatEngine } from '@/platform/im/engine';

const chat = () => {
  const { chat: known } = TUIChatEngine.getContext();
  if (!known) throw new AppError('offline', undefined, 'IM_NOT_READY');
  return known;
};

export async function blockUser(userID: string): Promise<void> {
  await chat().addToBlacklist({ userIDList: [userID] });
}

export async function unblockUser(userID: string): Promise<void> {
  await chat().removeFromBlacklist({ userIDList: [userID] });
}

/** Empty while nobody is signed in to the chat service. */
export async function fetchBlacklistUserIds(): Promise<string[]> {
  return (await TUIChatEngine.getContext().chat?.getBlacklist())?.data ?? [];
}
