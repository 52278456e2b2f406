import type { Draft, IMChat, MergerSource } from './chat.types';
import { ChatError } from './chatError';
import { ERROR_CODE, TYPES, type MessageType } from '@/platform/im/constants';
import type { IMMessage, MessagePayloads } from '@/platform/im/models/messages';
import type { UserProfile } from '@/platform/im/models/people';
import type { SourceFile } from '@/platform/im/models/sourceFile';
import type { OutgoingMessage } from '@/platform/im/protocol';

type Creators = Pick<IMChat, Extract<keyof IMChat, `create${string}Message`>>;

/** Creates messages that are ready to be sent, with the sender's name and picture at that moment. */
export function createDrafts(userID: string, me: () => UserProfile | undefined): Creators {
  let count = 0;

  const create = <T extends MessageType>(
    type: T,
    draft: Draft<unknown>,
    payload: MessagePayloads[T],
    more?: Partial<IMMessage>,
  ): IMMessage<T> => {
    const { to, conversationType, cloudCustomData = '' } = draft;
    const now = Date.now();
    count += 1;
    const place = count.toString(36) + Math.random().toString(36).slice(2, 8);
    const message = {
      ID: draft.ID ?? `${userID}-${now.toString(36)}-${place}`,
      conversationID: `${conversationType}${to}`,
      conversationType,
      type,
      payload,
      flow: 'out',
      from: userID,
      to,
      nick: me()?.nick ?? '',
      nameCard: '',
      avatar: me()?.avatar ?? '',
      time: Math.floor(now / 1000),
      status: 'unSend',
      isRevoked: false,
      isDeleted: false,
      isPeerRead: false,
      cloudCustomData,
      ...more,
    };
    // `type` and `payload` fit each other by the signature; the compiler loses that in the union.
    return message as unknown as IMMessage<T>;
  };

  return {
    createTextMessage: (draft) =>
      create(TYPES.MSG_TEXT, draft, { text: String(draft.payload.text) }),
    createTextAtMessage(draft) {
      const { text, atUserList } = draft.payload;
      return create(TYPES.MSG_TEXT, draft, { text }, { atUserList: [...atUserList] });
    },
    createFaceMessage: (draft) => create(TYPES.MSG_FACE, draft, { ...draft.payload }),
    createLocationMessage: (draft) => create(TYPES.MSG_LOCATION, draft, { ...draft.payload }),
    createCustomMessage(draft) {
      const { data = '', description = '', extension = '' } = draft.payload;
      return create(TYPES.MSG_CUSTOM, draft, { data, description, extension });
    },
    createImageMessage(draft) {
      const { file } = draft.payload;
      const { uri: url, width, height } = file;
      const image = { type: 1, url, width: width ?? 0, height: height ?? 0, size: sizeOf(file) };
      return create(TYPES.MSG_IMAGE, draft, { imageInfoArray: [image] }, { localFile: file });
    },
    createVideoMessage(draft) {
      const { file } = draft.payload;
      const payload = {
        videoUrl: file.uri,
        videoFormat: file.type ?? '',
        videoSecond: Math.round((file.duration ?? 0) / 1000),
        videoSize: sizeOf(file),
        snapshotUrl: file.snapshotPath ?? '',
        snapshotWidth: file.width ?? 0,
        snapshotHeight: file.height ?? 0,
      };
      return create(TYPES.MSG_VIDEO, draft, payload, { localFile: file });
    },
    createAudioMessage(draft) {
      const { file, second = Math.round((file.duration ?? 0) / 1000) } = draft.payload;
      const payload = { url: file.uri, second, size: sizeOf(file) };
      return create(TYPES.MSG_AUDIO, draft, payload, { localFile: file });
    },
    createFileMessage(draft) {
      const { file } = draft.payload;
      const payload = { fileName: nameOf(file), fileSize: sizeOf(file), fileUrl: file.uri };
      return create(TYPES.MSG_FILE, draft, payload, { localFile: file });
    },
    createForwardMessage(draft) {
      const { type, payload, isRevoked, localFile, status } = draft.payload;
      const isEvent = type === TYPES.MSG_GRP_TIP || type === TYPES.MSG_GRP_SYS_NOTICE;
      if (!type || !payload || isEvent || isRevoked || (localFile && status !== 'success')) {
        throw new ChatError(ERROR_CODE.REFUSED_HERE, 'This message can not be forwarded');
      }
      // The quote of the message that it answered is not forwarded.
      return create(type, draft, payload);
    },
    createMergerMessage(draft) {
      const { messageList, title, abstractList, compatibleText }: MergerSource = draft.payload;
      const payload = {
        title,
        abstractList: [...abstractList],
        compatibleText,
        messageList: messageList.map(withoutOwnMatters),
      };
      return create(TYPES.MSG_MERGER, draft, payload);
    },
  };
}

const sizeOf = (file: SourceFile) => file.fileSize ?? file.size ?? 0;

/** The file's own name, else the end of its address. */
export function nameOf(file: SourceFile): string {
  const end = decodeURIComponent(file.uri.split(/[?#]/)[0]?.split('/').pop() ?? '');
  return file.fileName ?? file.name ?? (end || 'file');
}

/** A copy that others may read: without what concerns this device only. */
function withoutOwnMatters(message: IMMessage): IMMessage {
  const copy = { ...message };
  delete copy.localFile;
  delete copy.progress;
  delete copy._error;
  delete copy._errorCode;
  return copy;
}

/** The fields of a message that are sent to the service. */
export function outgoing(message: IMMessage): OutgoingMessage {
  const { ID, type, to, conversationType, payload, cloudCustomData, atUserList } = message;
  return { ID, type, to, conversationType, payload, cloudCustomData, atUserList };
}
