import { expect, it } from 'vitest';
import { chatKitTexts } from '@/foundation/i18n/chatKitTexts';
import { TYPES } from '@/platform/im/constants';
import { groupTipText } from '@/platform/im/engine/messageText';

const person = (nick: string) => ({ userID: nick.toLowerCase(), nick, avatar: '', nameCard: '' });
const [ann, bo, cleo] = [person('Ann'), person('Bo'), person('Cleo')];
const english = (key: string) => chatKitTexts[key as keyof typeof chatKitTexts][0];

it.each([
  [[bo], { muteTime: 60 }, 'You were muted'],
  [[cleo], { muteTime: 60 }, 'Cleo was muted'],
  [[cleo, bo], undefined, 'You, Cleo joined the group'],
])('speaks to whoever reads of themselves in a group: %#', (people, mute, line) => {
  const tip = {
    groupID: 'g',
    operationType: mute ? TYPES.GRP_TIP_MBR_PROFILE_UPDATED : TYPES.GRP_TIP_MBR_JOIN,
    operatorID: ann.userID,
    operatorInfo: ann,
    userIDList: people.map(({ userID }) => userID),
    memberList: people.map((one) => ({ ...one, ...mute })),
  };
  expect(groupTipText(tip, english, bo.userID)).toBe(line);
});
