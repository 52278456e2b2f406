import type { ReactNode } from 'react';
import type { Translate } from '@/foundation/i18n/texts';
import { TYPES, type MessageType } from '@/platform/im/constants';
import type { ChatMessage } from '@/platform/im/models/messageModels';
import type { IMMessage, MessagePayloads } from '@/platform/im/models/messages';
import { customKind } from './cards/custom';
import { fileKind } from './content/file';
import { historyKind } from './content/history';
import { imageKind } from './content/image';
import { locationKind } from './content/location';
import { stickerKind } from './content/sticker';
import { textKind } from './content/text';
import { unknownKind } from './content/unknown';
import { videoKind } from './content/video';
import { voiceKind } from './content/voice';
import { groupNoticeKind, groupTipKind } from './lines/groupTip';
import { MessageRecall } from './lines/MessageRecall';
import {
  noActions,
  type ElementProps,
  type MessageAction,
  type MessageKind,
  type Placement,
  type Previewed,
} from './messageKind';

/** Every kind of message. Custom messages hold cards, which have a table of their own. */
const kinds: { readonly [T in MessageType]: MessageKind<T> } = {
  [TYPES.MSG_TEXT]: textKind,
  [TYPES.MSG_FACE]: stickerKind,
  [TYPES.MSG_IMAGE]: imageKind,
  [TYPES.MSG_AUDIO]: voiceKind,
  [TYPES.MSG_VIDEO]: videoKind,
  [TYPES.MSG_FILE]: fileKind,
  [TYPES.MSG_LOCATION]: locationKind,
  [TYPES.MSG_CUSTOM]: customKind,
  [TYPES.MSG_MERGER]: historyKind,
  [TYPES.MSG_GRP_TIP]: groupTipKind,
  [TYPES.MSG_GRP_SYS_NOTICE]: groupNoticeKind,
};

const kindOf = <T extends MessageType>(type: T): MessageKind<T> =>
  Object.hasOwn(kinds, type) ? kinds[type] : unknownKind;

export function placementOf<T extends MessageType>(message: IMMessage<T>): Placement {
  if (message.isRevoked) return 'line';
  const { placement } = kindOf<T>(message.type);
  return typeof placement === 'function' ? placement(message) : placement;
}

/** The content of a message of any kind. */
export function drawMessage(props: ElementProps): ReactNode {
  return props.message.isRevoked ? <MessageRecall message={props.message} /> : drawKind(props);
}

function drawKind<T extends MessageType>(props: ElementProps<T>): ReactNode {
  const { Element } = kindOf<T>(props.message.type);
  return <Element {...props} />;
}

/** As much of a message as its preview needs; the last message of a conversation has no more. */
export interface MessageSummary {
  type: MessageType;
  payload: MessagePayloads[MessageType];
  from: string;
}

/**
 * A message in one line, without its sender, for the conversation list. Empty where only the service's own text
 * describes it.
 */
export function previewOf(message: MessageSummary, t: Translate): string {
  // `type` and `payload` belong together, which a record that was taken apart no longer shows.
  return previewKind(message as Previewed, t);
}

/**
 * As `previewOf`, for quotes, search and forwarded histories. A card without a preview of its own, such as that of a
 * live, is described by its `description`.
 */
export function wordsOfMessage(message: MessageSummary, t: Translate): string {
  const words = previewOf(message, t);
  if (words !== t('preview.system') || !('description' in message.payload)) return words;
  return message.payload.description?.trim() || words;
}

const previewKind = <T extends MessageType>(message: Previewed<T>, t: Translate): string =>
  kindOf<T>(message.type).preview(message, t);

/** The actions that the menu of a message may offer. */
export function actionsOf<T extends MessageType>(message: IMMessage<T>): readonly MessageAction[] {
  return message.isRevoked ? noActions() : kindOf<T>(message.type).actions(message);
}

/** Whether a tap on the bubble opens something. */
export const canPress = ({ type }: Pick<IMMessage, 'type'>): boolean => 'press' in kindOf(type);

/** A tap on the bubble. */
export function pressMessage<T extends MessageType>(message: ChatMessage<T>): void {
  kindOf<T>(message.type).press?.(message);
}
