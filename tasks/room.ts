import type { Room } from '@/chat/room.types';
import { taskCenterHomeQuery } from '@/foundation/api/taskCenter/home';
import { taskCenterInteractionQuery } from '@/foundation/api/taskCenter/interaction';
import { language } from '@/foundation/i18n/language';
import { queryClient } from '@/foundation/query/queryClient';
import { bindPendingInviteDeepLink, handleInviteDeepLink } from './invites/bindInviteLink';
import { followTaskDays } from './followTaskDays';
import { InviteBindPromptBootstrap } from './invites/InviteBindPromptBootstrap';
import { taskScreens } from './screens';

/** The list of chats has been read by then. */
const SETTLED_MS = 4000;

/** So that the first opening of the Task Center shows it at once. Fails quietly: the page reads it again. */
const readAhead = () => {
  const timer = setTimeout(() => {
    void queryClient.prefetchQuery(taskCenterHomeQuery(language.get()));
    void queryClient.prefetchQuery(taskCenterInteractionQuery());
  }, SETTLED_MS);
  return () => clearTimeout(timer);
};

export const tasks: Room = {
  screens: taskScreens,
  layers: [InviteBindPromptBootstrap],
  links: [handleInviteDeepLink],
  whileSignedIn: [() => void bindPendingInviteDeepLink(), followTaskDays, readAhead],
};
