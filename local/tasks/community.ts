import type { Account } from '@/local/accounts/accounts';
import type { ImService } from '@/local/im/imService.types';
import { SYSTEM_USER } from '@/local/im/people/profiles';

export const COMMUNITIES = {
  en: {
    groupID: 'vorna-community',
    name: 'Vorna Community',
    introduction: 'News and help from Vorna, and everybody who likes to talk about it.',
    title: 'Vorna Community',
    hint: 'News, help, and everybody else who is new here',
  },
  zh: {
    groupID: 'vorna-shequ',
    name: 'Vorna 官方社群',
    introduction: 'Vorna 的最新消息与使用帮助，欢迎来聊聊。',
    title: 'Vorna 官方社群',
    hint: '获取最新消息与帮助，认识更多新朋友',
  },
} as const;

const ids = Object.values(COMMUNITIES).map(({ groupID }) => groupID);

/** Vorna's own groups, which everybody may join. */
export function createCommunity(im: ImService) {
  for (const { groupID, name, introduction } of Object.values(COMMUNITIES)) {
    if (im.groups.named(groupID)) continue;
    const rules = { type: 'Public', joinOption: 'FreeAccess' } as const;
    im.groups.create(SYSTEM_USER, { groupID, name, introduction, ...rules });
  }
  const guideOf = ({ groupID, title, hint }: (typeof COMMUNITIES)['en' | 'zh']) => ({
    groupIds: [groupID],
    title,
    hint,
    joinUrl: `vorna://group?groupID=${encodeURIComponent(groupID)}`,
  });
  return {
    guides: { en: guideOf(COMMUNITIES.en), zh: guideOf(COMMUNITIES.zh) },
    has: ({ imUserId }: Account) => ids.some((groupID) => im.groups.has(groupID, imUserId)),
  };
}
