import { ai } from '@/ai/room';
import { calls } from '@/calls/room';
import { provideCard, type CardFromAbove } from '@/chat/kinds/cards/cardTable';
import { registerComposerTool } from '@/chat/composer/panels/tools';
import { chat } from '@/chat/room';
import type { Room } from '@/chat/room.types';
import { discover } from '@/discover/room';
import type { Screens } from '@/foundation/navigation/routes';
import { setTeardownSteps } from '@/foundation/session/teardown';
import { live } from '@/live/room';
import { moderation } from '@/moderation/room';
import { redpacket } from '@/redpacket/room';
import { settings } from '@/settings/room';
import { social } from '@/social/room';
import { tasks } from '@/tasks/room';
import { wallet } from '@/wallet/room';

/** The feature folders of the app. A new one adds its line. */
export const rooms: readonly Room[] = [
  chat,
  social,
  settings,
  wallet,
  redpacket,
  calls,
  ai,
  live,
  tasks,
  discover,
  moderation,
];

export const roomScreens: Screens = Object.assign({}, ...rooms.map(({ screens }) => screens));
export const tabScreens: NonNullable<Room['tabs']> = Object.assign(
  {},
  ...rooms.map(({ tabs }) => tabs),
);

/** Registers the parts of all feature folders; called once, before the first render. */
export function openRooms(): void {
  setTeardownSteps(Object.assign({}, ...rooms.map(({ atSignOut }) => atSignOut)));
  for (const { cards = {}, tools = [] } of rooms) {
    for (const [name, card] of Object.entries(cards)) provideCard(name as CardFromAbove, card);
    tools.forEach(registerComposerTool);
  }
}
