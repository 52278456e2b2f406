import type { Room } from '@/chat/room.types';
import { bindPendingInviteDeepLink, handleInviteDeepLink } from './invites/bindInviteLink';
import { InviteBindPrompt } from './invites/InviteBindPrompt';
import { taskScreens } from './screens';

export const tasks: Room = {
  screens: taskScreens,
  layers: [InviteBindPrompt],
  links: [handleInviteDeepLink],
  whileSignedIn: [() => void bindPendingInviteDeepLink()],
};
