import type { PlainTextKey } from '@/foundation/i18n/texts';
import type { IconName } from '@/foundation/ui/Icon';

interface NewbieTask {
  title: PlainTextKey;
  about: PlainTextKey;
  icon: IconName;
}

const PROFILE: NewbieTask = {
  title: 'taskCenter.newbie.taskProfile',
  about: 'taskCenter.newbie.taskProfileDescription',
  icon: 'person-outline',
};
const TASKS: Partial<Record<string, NewbieTask>> = {
  profile: PROFILE,
  wallet: {
    title: 'taskCenter.newbie.taskWallet',
    about: 'taskCenter.newbie.taskWalletDescription',
    icon: 'wallet-outline',
  },
  community: {
    title: 'taskCenter.newbie.taskCommunity',
    about: 'taskCenter.newbie.taskCommunityDescription',
    icon: 'people-outline',
  },
  first_speak: {
    title: 'taskCenter.newbie.taskFirstPost',
    about: 'taskCenter.newbie.taskFirstPostDescription',
    icon: 'chatbubble-ellipses-outline',
  },
  bind_x: {
    title: 'taskCenter.newbie.taskBindX',
    about: 'taskCenter.newbie.taskBindXDescription',
    icon: 'link-outline',
  },
  follow_x: {
    title: 'taskCenter.newbie.taskFollowX',
    about: 'taskCenter.newbie.taskFollowXDescription',
    icon: 'logo-x',
  },
};

/** The icon and texts of a task; servers may have tasks that this app doesn't know. */
export const resolveNewbieTaskRow = (itemCode: string): NewbieTask => TASKS[itemCode] ?? PROFILE;
