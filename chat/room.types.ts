import type { ComponentType } from 'react';
import type { Screens } from '@/foundation/navigation/routes';
import type { TeardownSteps } from '@/foundation/session/teardown';
import type { ComposerTool } from './composer/panels/tools.types';
import type { CardFinder } from './kinds/cards/cardKind';
import type { CardFromAbove } from './kinds/cards/cardTable';

/**
 * The parts that a feature folder adds to the app. `app/rooms.ts` lists them all; nothing else has to know a
 * folder.
 */
export interface Room {
  /** The folder's pages by their routes. */
  screens?: Screens;
  /** The folder's tab in the bar at the lower edge. */
  tabs?: { DiscoverTab?: ComponentType; LiveTab?: ComponentType };
  /** The folder's cards in chats. */
  cards?: Partial<Record<CardFromAbove, CardFinder>>;
  /** The folder's tools behind the "+" of a chat. */
  tools?: readonly ComposerTool[];
  /** Components drawn above all pages while a user is signed in. */
  layers?: readonly ComponentType[];
  /** Parts of its code that its pages load only when they need them. */
  lateParts?: readonly (() => Promise<unknown>)[];
  /** Each starts once the tabs of a signed-in user are there, and returns a function that ends it with the session. */
  whileSignedIn?: readonly (() => (() => void) | undefined)[];
  /** The same for what can't wait for the tabs: each starts with the session. */
  fromSignIn?: readonly (() => (() => void) | undefined)[];
  /**
   * Handlers of links that open the app or come while it runs, also while signed out. The first one that returns true
   * has handled the link.
   */
  links?: readonly ((url: string) => boolean | Promise<boolean>)[];
  /** Steps that must run before the session ends. */
  atSignOut?: TeardownSteps;
}
