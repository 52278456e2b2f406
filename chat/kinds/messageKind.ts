import type { ComponentType } from 'react';
import type { Translate } from '@/foundation/i18n/texts';
import type { MessageType } from '@/platform/im/constants';
import type { ChatMessage } from '@/platform/im/models/messageModels';
import type { IMMessage } from '@/platform/im/models/messages';

/**
 * Where the list puts it: in a bubble; beside the sender as it is, with a frame and taps of its own;
 * as a line across the chat without a sender; or nowhere.
 */
export type Placement = 'bubble' | 'bare' | 'line' | 'hidden';

/** The actions in the menu of a message. */
export type MessageAction =
  | 'copy'
  | 'forward'
  | 'quote'
  | 'multiSelect'
  | 'audioToText'
  | 'audioEarpiece'
  | 'recall'
  | 'delete';

export interface ElementProps<T extends MessageType = MessageType> {
  message: ChatMessage<T>;
  /** Belongs to the message before it, or after it: the bubble loses its round corners there. */
  joinsPrevious?: boolean;
  joinsNext?: boolean;
  /** For elements with a touch area of their own. */
  onLongPress?(): void;
}

/** As much of a message as its preview needs; the last message of a conversation has no more. */
export type Previewed<T extends MessageType = MessageType> = {
  [K in T]: Pick<IMMessage<K>, 'type' | 'payload' | 'from'>;
}[T];

/** A kind of message: its element, its preview in one line, and its actions. */
export interface MessageKind<T extends MessageType> {
  placement: Placement | ((message: IMMessage<T>) => Placement);
  Element: ComponentType<ElementProps<T>>;
  /** A line for the conversation list, quotes, search results and forwarded histories. */
  preview(message: Previewed<T>, t: Translate): string;
  /** All actions that such a message can have; the menu checks its sender and age. */
  actions(message: IMMessage<T>): readonly MessageAction[];
  /** A tap on the bubble, where the element takes none itself. */
  press?(message: ChatMessage<T>): void;
}

const USUAL_ACTIONS: readonly MessageAction[] = [
  'copy',
  'forward',
  'quote',
  'multiSelect',
  'recall',
  'delete',
];
export const usualActions = () => USUAL_ACTIONS;
/** For cards that speak for Vorna: nobody can send them in their own name. */
const OFFICIAL_ACTIONS = USUAL_ACTIONS.filter((action) => action !== 'forward');
export const officialActions = (): readonly MessageAction[] => OFFICIAL_ACTIONS;
export const noActions = (): readonly MessageAction[] => [];
