import type { TextTable } from './table';

/** What new friends' apps say to each other. */
export const friendshipTexts = {
  'friendGreeting.intro': ["I'm {{name}}", '我是{{name}}'],
  'friendGreeting.introNameless': ["Hi, I'm a new friend", '我是新朋友'],
  'friendGreeting.accepted': [
    'I accepted your friend request. We can chat now.',
    '我通过了你的朋友验证请求，现在我们可以开始聊天了',
  ],
  'contacts.accepting': ['Adding…', '正在添加…'],
  'contacts.emptyRequests': ['No requests yet', '暂无好友申请'],
  'contacts.emptyBlocked': ['Nobody is blocked', '黑名单为空'],
  'contacts.emptyGroups': ['No groups yet', '暂无群聊'],
} as const satisfies TextTable;
