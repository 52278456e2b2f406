import { getCachedChatMediaUri, downloadAndCacheChatMedia } from '@/chat/media/mediaStore';
import { createStore } from '@/foundation/flow/store';
import { t, type PlainTextKey } from '@/foundation/i18n/texts';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { sizeOfFile } from '@/platform/files/openFile';
import type { MessageModel } from '@/platform/im/models/messageModels';
import {
  getChatFileTransferKey,
  mediaRequestOf,
  parseChatFileMessage,
  type ChatFilePayload,
} from './chatFilePayload';
import { openChatFile } from './openChatFile';

export interface ChatFileTransferState {
  status: 'downloading' | 'completed' | 'failed';
  receivedBytes: number;
  /** 0 while it is unknown. */
  totalBytes: number;
}

/** Of the files that were tapped since the app began, by their keys. */
export const chatFileTransfers = createStore<ReadonlyMap<string, ChatFileTransferState>>(new Map());

const change = (key: string, state: ChatFileTransferState) =>
  chatFileTransfers.set((all) => new Map(all).set(key, state));

/** Taps that are being handled; another one on the same file does nothing. */
const inFlight = new Set<string>();

const tell = (key: PlainTextKey) => showThemedAlert({ message: t(key) });

const isThere = (uri: string) =>
  sizeOfFile(uri).then(
    (size) => size > 0,
    () => false,
  );

/** The address of a copy on this device. */
async function findCopy(file: ChatFilePayload): Promise<string | null> {
  if (file.localUri && (await isThere(file.localUri))) return file.localUri;
  return file.url ? getCachedChatMediaUri(mediaRequestOf(file)) : null;
}

async function download(key: string, file: ChatFilePayload, totalBytes: number): Promise<void> {
  let state: ChatFileTransferState = { status: 'downloading', receivedBytes: 0, totalBytes };
  change(key, state);
  const copy = await downloadAndCacheChatMedia(mediaRequestOf(file), {
    onProgress(received, total) {
      state = {
        ...state,
        receivedBytes: Math.max(state.receivedBytes, received),
        totalBytes: total > 0 ? total : state.totalBytes,
      };
      change(key, state);
    },
  });
  const { receivedBytes, totalBytes: total } = state;
  if (copy) {
    change(key, { ...state, status: 'completed', receivedBytes: Math.max(receivedBytes, total) });
  } else {
    change(key, { ...state, status: 'failed' });
    tell('chatFile.downloadFailed');
  }
}

/** Opens the file when it is here; else fetches it, and the next tap opens it. Tells its own failures. */
async function handleChatFilePayloadPress(file: ChatFilePayload): Promise<void> {
  const key = getChatFileTransferKey(file);
  if (inFlight.has(key)) return;
  inFlight.add(key);
  const totalBytes = Number.isFinite(file.size) ? Math.max(0, file.size ?? 0) : 0;
  try {
    const copy = await findCopy(file);
    if (copy) {
      change(key, { status: 'completed', receivedBytes: totalBytes, totalBytes });
      await openChatFile(file.name, copy);
    } else if (file.url) {
      await download(key, file, totalBytes);
    } else {
      change(key, { status: 'failed', receivedBytes: 0, totalBytes });
      tell('chatFile.unavailableUrl');
    }
  } catch (error) {
    console.warn('[chat] file not opened', error);
    tell('chatFile.openFailed');
  } finally {
    inFlight.delete(key);
  }
}

export async function handleChatFileMessagePress(message: MessageModel): Promise<void> {
  if (message.status !== 'success') return tell('chatFile.sendingInProgress');
  const file = parseChatFileMessage(message);
  if (!file) return tell('chatFile.readInfoFailed');
  await handleChatFilePayloadPress(file);
}
