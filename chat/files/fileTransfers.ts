import { getCachedChatMediaUri, downloadAndCacheChatMedia } from '@/chat/media/chatMediaCache';
import { AppError } from '@/foundation/errors/appError';
import type { PlainTextKey } from '@/foundation/i18n/texts';
import { createAccountStore } from '@/foundation/session/perAccount';
import { alertFailure, attempt } from '@/foundation/ui/attempt';
import { sizeOfFile } from '@/platform/files/openFile';
import type { ChatMessage } from '@/platform/im/models/messageModels';
import {
  getChatFileTransferKey,
  mediaRequestOf,
  parseChatFileMessage,
  type ChatFilePayload,
} from './chatFilePayload';
import { openDownloadedChatFile } from './openChatFile';

export interface ChatFileTransferState {
  status: 'downloading' | 'completed' | 'failed';
  receivedBytes: number;
  /** 0 while it is unknown. */
  totalBytes: number;
}

/** Of the files that were tapped since the app began, by their keys. */
export const chatFileTransfers = createAccountStore<ReadonlyMap<string, ChatFileTransferState>>(
  new Map(),
);

const setTransferState = (key: string, state: ChatFileTransferState) =>
  chatFileTransfers.set((all) => new Map(all).set(key, state));

/** Taps that are being handled; another one on the same file does nothing. */
const inFlight = new Set<string>();

const failed = (why: PlainTextKey) => new AppError('failed', why);

const isThere = (uri: string) =>
  sizeOfFile(uri).then(
    (size) => size > 0,
    () => false,
  );

/** The address of a copy on this device. */
async function findCachedChatFilePath(file: ChatFilePayload): Promise<string | null> {
  if (file.localUri && (await isThere(file.localUri))) return file.localUri;
  return file.url ? getCachedChatMediaUri(mediaRequestOf(file)) : null;
}

async function downloadChatFile(
  key: string,
  file: ChatFilePayload,
  totalBytes: number,
): Promise<void> {
  let state: ChatFileTransferState = { status: 'downloading', receivedBytes: 0, totalBytes };
  setTransferState(key, state);
  const copy = await downloadAndCacheChatMedia(mediaRequestOf(file), {
    onProgress(received, total) {
      state = {
        ...state,
        receivedBytes: Math.max(state.receivedBytes, received),
        totalBytes: total > 0 ? total : state.totalBytes,
      };
      setTransferState(key, state);
    },
  });
  const { receivedBytes, totalBytes: total } = state;
  if (copy) {
    setTransferState(key, {
      ...state,
      status: 'completed',
      receivedBytes: Math.max(receivedBytes, total),
    });
  } else {
    setTransferState(key, { ...state, status: 'failed' });
    throw failed('chatFile.downloadFailed');
  }
}

/** Opens the file when it is here; else fetches it, and the next tap opens it. */
async function handleChatFilePayloadPress(file: ChatFilePayload): Promise<void> {
  const key = getChatFileTransferKey(file);
  if (inFlight.has(key)) return;
  inFlight.add(key);
  const totalBytes = Number.isFinite(file.size) ? Math.max(0, file.size ?? 0) : 0;
  try {
    const copy = await findCachedChatFilePath(file);
    if (copy) {
      setTransferState(key, { status: 'completed', receivedBytes: totalBytes, totalBytes });
      await openDownloadedChatFile(file.name, copy);
    } else if (file.url) {
      await downloadChatFile(key, file, totalBytes);
    } else {
      setTransferState(key, { status: 'failed', receivedBytes: 0, totalBytes });
      throw failed('chatFile.unavailableUrl');
    }
  } finally {
    inFlight.delete(key);
  }
}

export async function handleChatFileMessagePress(message: ChatMessage): Promise<void> {
  await attempt(async () => {
    if (message.status !== 'success') throw failed('chatFile.sendingInProgress');
    const file = parseChatFileMessage(message);
    if (!file) throw failed('chatFile.readInfoFailed');
    await handleChatFilePayloadPress(file);
  }, alertFailure('chatFile.openFailed'));
}
