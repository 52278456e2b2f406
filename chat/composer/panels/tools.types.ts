import type { ImageSource } from 'expo-image';
import type { TextKey } from '@/foundation/i18n/texts';
import type { FriendRecord } from '@/platform/im/models/people';

/** The conversation that was open when the tool was tapped, to which its result is sent. */
export interface ToolTarget {
  conversationID: string;
  isGroup: boolean;
}

/** A button behind the "+" that sends something other than text. Folders above the chat add their own. */
export interface ComposerTool {
  name: string;
  /** From left to right: album 10, camera 20, call 30, file 40, red packet 50, transfer 60. */
  place: number;
  picture: number | ImageSource;
  label: TextKey;
  /** Whether the tool is offered in this conversation; always when left out. Friends are undefined until they are read. */
  isFor?(target: ToolTarget, friends: readonly FriendRecord[] | undefined): boolean;
  use(target: ToolTarget): void;
}
