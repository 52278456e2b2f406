import { asFilledText, asNumber, asRecord, recordsOf } from '@/foundation/api/records';
import { withEmojiCharacters } from './basicEmoji';
import { TYPES } from '@/platform/im/constants';
import { groupTipText, type Translate } from './messageText';
import type {
  MessageContents,
  MessageMethods,
  ChatMessage,
} from '@/platform/im/models/messageModels';
import type { IMMessage } from '@/platform/im/models/messages';
import type { ImageInfo } from '@/platform/im/models/payloads';

export interface MessageModelActions {
  revoke(message: IMMessage): Promise<unknown>;
  remove(message: IMMessage): Promise<unknown>;
  resend(message: IMMessage): Promise<unknown>;
}

interface Files {
  stickerUrl(data: string): string;
  isOwnFile(url: string): boolean;
}

export interface MessageModels {
  /** The model of a record as it stands now; a model comes back as it is. */
  of(message: IMMessage): ChatMessage;
  /** The plain record under a model; a plain record comes back as it is. */
  recordOf(message: IMMessage): IMMessage;
}

export function createMessageModels(
  actions: MessageModelActions,
  getMyUserID: () => string,
  t: Translate,
  { stickerUrl, isOwnFile }: Files,
): MessageModels {
  const records = new WeakMap<object, IMMessage>();
  const recordOf = (message: IMMessage) => records.get(message) ?? message;

  const methods: MessageMethods & { getMessageContent(): unknown } & ThisType<IMMessage> = {
    getMessage() {
      return recordOf(this);
    },
    get _message() {
      return recordOf(this as unknown as IMMessage);
    },
    // A stored copy may carry the former record along; the model has its own.
    set _message(_former) {},
    getMessageContent() {
      if (this.type !== TYPES.MSG_FACE) return messageContent(this, t, isOwnFile, getMyUserID());
      return { url: stickerUrl(this.payload.data), name: this.payload.data };
    },
    async revokeMessage() {
      await actions.revoke(recordOf(this));
    },
    async deleteMessage() {
      await actions.remove(recordOf(this));
    },
    async resendMessage() {
      await actions.resend(recordOf(this));
    },
  };

  hideMethods(methods);
  return {
    recordOf,
    of(message) {
      if (records.has(message)) return message as ChatMessage;
      // The fields are the model's own, the methods are not: copies and stored records carry data only.
      const model = Object.assign(Object.create(methods) as ChatMessage, message);
      records.set(model, message);
      return model;
    },
  };
}

/** Makes methods non-enumerable, so that copies and stored records of a model hold data only. */
export function hideMethods(methods: object) {
  for (const name of Object.keys(methods)) {
    Object.defineProperty(methods, name, { enumerable: false });
  }
}

/** The forms of a picture. Other clients name them otherwise, or write a single one into the payload itself. */
function imagesOf(payload: unknown): ImageInfo[] {
  const { imageInfoArray, imageInfo } = asRecord(payload);
  const images = recordsOf(imageInfoArray ?? imageInfo);
  return (images.length > 0 ? images : [asRecord(payload)]).map((image) => ({
    type: asNumber(image.type) ?? 0,
    url: asFilledText(image.url) ?? asFilledText(image.imageUrl) ?? '',
    width: asNumber(Number(image.width)) ?? 0,
    height: asNumber(Number(image.height)) ?? 0,
  }));
}

function messageContent(
  message: Exclude<IMMessage, IMMessage<typeof TYPES.MSG_FACE>>,
  t: Translate,
  isOwnFile: Files['isOwnFile'],
  reader: string,
): MessageContents[IMMessage['type']] {
  // A file sent from this device is shown from its local copy, also after the upload.
  const local = message.localFile;
  const own = (url: string) => (url === local?.uri || isOwnFile(url) ? url : '');
  switch (message.type) {
    case TYPES.MSG_TEXT:
      return { text: [{ name: 'text', text: withEmojiCharacters(message.payload.text) }] };
    case TYPES.MSG_IMAGE: {
      const images = imagesOf(message.payload);
      const shown = images.filter((image) => image.url !== '');
      const main = shown.find((image) => image.type === 1) ?? shown[0] ?? images[0];
      const { url = '', width = 0, height = 0 } = main ?? {};
      const imageInfoArray = images.map((image) => ({ ...image, url: own(image.url) }));
      return { url: local?.uri ?? own(url), width, height, imageInfoArray };
    }
    case TYPES.MSG_AUDIO: {
      const { url, second } = message.payload;
      return { url: own(url), localUrl: local?.uri ?? '', second };
    }
    case TYPES.MSG_VIDEO: {
      const { videoUrl, videoSecond, snapshotWidth, snapshotHeight } = message.payload;
      return {
        url: local?.uri ?? own(videoUrl),
        second: videoSecond,
        snapshotUrl: local?.snapshotPath || own(message.payload.snapshotUrl),
        snapshotWidth,
        snapshotHeight,
      };
    }
    case TYPES.MSG_FILE: {
      const { fileName, fileUrl, fileSize } = message.payload;
      return { name: fileName, url: own(fileUrl), size: fileSize };
    }
    case TYPES.MSG_CUSTOM: {
      const text = message.payload.description || t('Chat.CUSTOM_MESSAGE');
      return { custom: text, text };
    }
    case TYPES.MSG_GRP_TIP: {
      const { operatorInfo, memberList } = message.payload;
      const text = groupTipText(message.payload, t, reader);
      return { text, opMember: operatorInfo, memberList };
    }
    case TYPES.MSG_GRP_SYS_NOTICE: {
      const { operationType } = message.payload;
      return { text: t('Chat.GROUP_NOTIFICATION'), operationType };
    }
    default:
      return message.payload;
  }
}
