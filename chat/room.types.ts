import type { ComponentType } from 'react';
import type { Screens } from '@/foundation/navigation/routes';
import type { TeardownSteps } from '@/foundation/session/teardown';
import type { ComposerTool } from './composer/panels/tools.types';
import type { CardFinder } from './kinds/cards/cardKind';
import type { CardFromAbove } from './kinds/cards/cardTable';

/** What a room brings to the app. `app/rooms.ts` lists them all; nothing else has to know that one exists. */
export interface Room {
  /** Its pages by their routes. */
  screens?: Screens;
  /** Its place in the bar at the lower edge. */
  tabs?: { DiscoverTab?: ComponentType; LiveTab?: ComponentType };
  /** What chats show of it. */
  cards?: Partial<Record<CardFromAbove, CardFinder>>;
  /** What it can send from a chat, behind the "+". */
  tools?: readonly ComposerTool[];
  /** Drawn over all pages while somebody is signed in. */
  layers?: readonly ComponentType[];
  /** Parts of its code that its pages load only when they need them. */
  lateParts?: readonly (() => Promise<unknown>)[];
  /** Each begins with a session and gives what ends it. */
  whileSignedIn?: readonly (() => (() => void) | undefined)[];
  /**
   * Of the links that open the app or come while it runs, the first who gives true has taken one. Also while nobody
   * is signed in.
   */
  links?: readonly ((url: string) => boolean | Promise<boolean>)[];
  /** What must end before the session does. */
  atSignOut?: TeardownSteps;
}
