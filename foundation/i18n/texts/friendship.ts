import type { TextTable } from './table';

/** The greetings that the apps of new friends exchange. */
export const friendshipTexts = {
  'friendGreeting.intro': ["I'm {{name}}", '我是{{name}}'],
  'friendGreeting.introNameless': ["Hi, I'm a new friend", '我是新朋友'],
  'friendGreeting.accepted': [
    'I accepted your friend request. We can chat now.',
    '我通过了你的朋友验证请求，现在我们可以开始聊天了',
  ],
} as const satisfies TextTable;
