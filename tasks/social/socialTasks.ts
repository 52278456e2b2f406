import type { TaskCenterInteractionTask } from '@/foundation/api/taskCenter/interaction';
import type { PlainTextKey } from '@/foundation/i18n/texts';
import type { IconName } from '@/foundation/ui/Icon';

interface SocialTask {
  title: PlainTextKey;
  icon: IconName;
  action: PlainTextKey;
}

/** In the order in which they are shown; a task that is not among them gets no row. */
const SOCIAL_TASKS: Record<string, SocialTask> = {
  post: {
    title: 'taskCenter.interaction.task.post',
    icon: 'document-text-outline',
    action: 'taskCenter.interaction.goPost',
  },
  like: {
    title: 'taskCenter.interaction.task.like',
    icon: 'heart-outline',
    action: 'taskCenter.interaction.goPlaza',
  },
  comment: {
    title: 'taskCenter.interaction.task.comment',
    icon: 'chatbubble-ellipses-outline',
    action: 'taskCenter.interaction.goPlaza',
  },
  repost: {
    title: 'taskCenter.interaction.task.repost',
    icon: 'repeat-outline',
    action: 'taskCenter.interaction.goPlaza',
  },
  follow_any: {
    title: 'taskCenter.interaction.task.follow_any',
    icon: 'person-add-outline',
    action: 'taskCenter.interaction.goFollow',
  },
};

/** The tasks of today, each with its icon and texts. */
export const buildSocialTaskRows = (tasks: readonly TaskCenterInteractionTask[]) =>
  Object.entries(SOCIAL_TASKS).flatMap(([code, looks]) => {
    const task = tasks.find(({ taskCode, enabled }) => enabled && taskCode === code);
    return task ? [{ ...task, ...looks }] : [];
  });

/** The progress of a task today, and the points earned with it. */
export function taskProgress({
  dailyLimit,
  todayCount,
  points,
  lottery,
}: TaskCenterInteractionTask) {
  return {
    isDone: dailyLimit !== null && todayCount >= dailyLimit,
    part: dailyLimit ? Math.min(1, todayCount / dailyLimit) : 0,
    earned: lottery ? 0 : todayCount * points,
  };
}
