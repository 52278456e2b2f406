/*
 * Supplies the English and Chinese wording of the privacy settings: who may write, add as a friend
 * or invite to groups, and who sees the follow lists. A setting's title and its options share a
 * key prefix, so prefix plus option leads to the label: privacy.whoCanMessage with friends gives
 * "Friends only".
 */
import type { TextTable } from './table';

/**
 * The follow lists break the title-and-options pattern: following and follower are two rows that
 * share the options public and self. Three texts report saving trouble and are not
 * interchangeable: saveFailed asks for another try, notSaved speaks of a change whose outcome is
 * uncertain, and friendRulesOnly tells of a partial save in which the message and group rules kept
 * their old values.
 */
export const privacyTexts = {
  'privacy.title': ['Privacy', '隐私'],
  'privacy.friendsTitle': ['Friends', '好友'],
  'privacy.whoCanMessage.title': ['Who can message me', '谁可以给我发消息'],
  'privacy.whoCanMessage.everyone': ['Everyone', '所有人'],
  'privacy.whoCanMessage.friends': ['Friends only', '仅好友'],
  'privacy.whoCanMessage.off': ['No one', '不允许任何人'],
  'privacy.whoCanAddFriend.title': ['Who can add me as a friend', '谁可以加我为好友'],
  'privacy.whoCanAddFriend.everyone': ['Everyone', '所有人'],
  'privacy.whoCanAddFriend.card_group': ['Via contact card or group only', '仅通过名片或群聊'],
  'privacy.whoCanAddFriend.off': ['No one', '不允许任何人'],
  'privacy.friendVerification.title': ['Friend verification', '好友验证'],
  'privacy.friendVerification.allow_any': ['No verification', '无需验证'],
  'privacy.friendVerification.need_confirm': ['Approval required', '需要我同意'],
  'privacy.whoCanInviteToGroup.title': ['Who can add me to groups', '谁可以拉我进群'],
  'privacy.whoCanInviteToGroup.everyone': ['Everyone', '所有人'],
  'privacy.whoCanInviteToGroup.friends': ['Friends only', '仅好友'],
  'privacy.whoCanInviteToGroup.off': ['No one', '不允许任何人'],
  'privacy.lists.section': ['Following & followers', '关注与粉丝'],
  'privacy.lists.following': ['Following list', '关注列表'],
  'privacy.lists.follower': ['Follower list', '粉丝列表'],
  'privacy.lists.public': ['Everyone', '所有人可见'],
  'privacy.lists.self': ['Only me', '仅自己可见'],
  'privacy.lists.hint': [
    'When set to only me, others cannot view this list and the profile count shows --',
    '设为仅自己可见后，他人无法查看该列表，主页数量显示为 --',
  ],
  'privacy.saveFailed': ['Could not save. Please try again.', '保存失败，请稍后重试'],
  'privacy.notSaved': [
    'Your last privacy change may not have been saved. Please check it when you sign in again.',
    '你最近修改的隐私设置可能未保存，请重新登录后检查。',
  ],
  'privacy.friendRulesOnly': [
    'Only the rules for friend requests were saved. Who can write to you and add you to groups stays as it was.',
    '仅保存了加好友规则，谁可以给你发消息和拉你进群保持不变。',
  ],
} as const satisfies TextTable;
