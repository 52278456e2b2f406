import type { Room } from '@/chat/room.types';
import { bindPendingInviteDeepLink, handleInviteDeepLink } from './invites/bindInviteLink';
import { followTaskDays } from './followTaskDays';
import { InviteBindPromptBootstrap } from './invites/InviteBindPromptBootstrap';
import { taskScreens } from './screens';

export const tasks: Room = {
  screens: taskScreens,
  layers: [InviteBindPromptBootstrap],
  links: [handleInviteDeepLink],
  whileSignedIn: [() => void bindPendingInviteDeepLink(), followTaskDays],
};
