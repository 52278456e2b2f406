import type { ImageSource } from 'expo-image';
import type { TextKey } from '@/foundation/i18n/texts';

/** The conversation that was open when the tool was taken: what comes of it goes there. */
export interface ToolTarget {
  conversationID: string;
  isGroup: boolean;
}

/** Something that can be sent besides words. Rooms above the chat bring their own. */
export interface ComposerTool {
  name: string;
  /** From left to right: album 10, camera 20, call 30, file 40, red packet 50, transfer 60. */
  place: number;
  picture: number | ImageSource;
  label: TextKey;
  /** Where it is offered; everywhere without one. */
  isFor?(target: ToolTarget): boolean;
  use(target: ToolTarget): void;
}
