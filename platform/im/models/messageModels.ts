import type { MessageType, TYPES } from '@/platform/im/constants';
import type { ImageInfo, LocationPayload, TipMember } from './payloads';
import type { IMMessage, MergerPayload } from './messages';

/** A run of text, or an emoji that has a picture and no character of its own. */
export type TextSegment =
  { name: 'text'; text: string } | { name: 'img'; src: string; emojiKey: string };

export interface MessageContents {
  [TYPES.MSG_TEXT]: { text: TextSegment[] };
  [TYPES.MSG_FACE]: { url: string; name: string };
  [TYPES.MSG_IMAGE]: { url: string; width: number; height: number; imageInfoArray: ImageInfo[] };
  [TYPES.MSG_AUDIO]: { url: string; localUrl: string; second: number };
  [TYPES.MSG_VIDEO]: {
    url: string;
    snapshotUrl: string;
    snapshotWidth: number;
    snapshotHeight: number;
    second: number;
  };
  [TYPES.MSG_FILE]: { name: string; url: string; size: number };
  [TYPES.MSG_LOCATION]: LocationPayload;
  /** Both hold the card's description, else the kit's "[Custom Message]"; the card itself is in `payload`. */
  [TYPES.MSG_CUSTOM]: { custom: string; text: string };
  [TYPES.MSG_MERGER]: MergerPayload;
  [TYPES.MSG_GRP_TIP]: { text: string; opMember: TipMember; memberList: TipMember[] };
  [TYPES.MSG_GRP_SYS_NOTICE]: { text: string; operationType: number };
}

export interface MessageMethods {
  /** The plain record under this model. */
  getMessage(): IMMessage;
  readonly _message: IMMessage;
  revokeMessage(): Promise<void>;
  /** Deletes it for this account only. */
  deleteMessage(): Promise<void>;
  resendMessage(): Promise<void>;
}

/** A message as the engine's list holds it: replaced by a new object whenever anything in it changes. */
export type ChatMessage<T extends MessageType = MessageType> = {
  [K in T]: IMMessage<K> & MessageMethods & { getMessageContent(): MessageContents[K] };
}[T];
