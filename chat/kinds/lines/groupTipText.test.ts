import { expect, it } from 'vitest';
import { chatKitTexts } from '@/foundation/i18n/chatKitTexts';
import { TYPES } from '@/platform/im/constants';
import { groupTipText } from '@/platform/im/engine/messageText';

const person = (nick: string) => ({ userID: nick.toLowerCase(), nick, avatar: '', nameCard: '' });
const [ann, bo, cleo] = [person('Ann'), person('Bo'), person('Cleo')];
const textsIn = (language: 'en' | 'zh') => (key: string) =>
  chatKitTexts[key as keyof typeof chatKitTexts][language === 'en' ? 0 : 1];

it.each([
  [[bo], { muteTime: 60 }, 'en', 'You were muted'],
  [[cleo], { muteTime: 60 }, 'en', 'Cleo was muted'],
  [[cleo, bo], undefined, 'en', 'You, Cleo joined the group'],
  [[cleo, bo], undefined, 'zh', '你、Cleo 加入群组'],
] as const)(
  'speaks to whoever reads of themselves in a group: %#',
  (people, mute, language, line) => {
    const tip = {
      groupID: 'g',
      operationType: mute ? TYPES.GRP_TIP_MBR_PROFILE_UPDATED : TYPES.GRP_TIP_MBR_JOIN,
      operatorID: ann.userID,
      operatorInfo: ann,
      userIDList: people.map(({ userID }) => userID),
      memberList: people.map((one) => ({ ...one, ...mute })),
    };
    expect(groupTipText(tip, textsIn(language), bo.userID)).toBe(line);
  },
);
