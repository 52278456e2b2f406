import type { TextTable } from './table';

/** Failures of calls. Their Chinese form is the error's `message` too. */
export const failuresTexts = {
  'failure.offline': [
    'No connection. Check your network and try again.',
    '网络连接失败，请检查网络或稍后重试',
  ],
  'failure.timeout': ['This is taking too long. Please try again.', '请求超时，请稍后重试'],
  'failure.unconfirmed': [
    'No answer came, but it may have worked. Check before you try again.',
    '没有收到回复，但操作可能已成功，请先确认再重试。',
  ],
  'failure.tooLarge': ['This is too large to be sent.', '内容过大，无法发送。'],
  'failure.tooOften': [
    "You're doing that too often. Please try again later.",
    '操作太频繁，请稍后再试。',
  ],
  'failure.unreachable': [
    "Can't reach the server ({{address}}). Check your network, turn off any VPN or proxy, and try again.",
    '无法连接服务器（{{address}}）。请检查手机网络、关闭 VPN 或代理后重试。',
  ],
  'failure.network': ['The network request failed', '网络请求失败'],
  'failure.unreadable': [
    "The server's answer made no sense. Please try again later.",
    '服务器返回了无法识别的内容，请稍后重试',
  ],
  'failure.signedOut': [
    'Your sign-in has expired. Please sign in again.',
    '登录已失效，请重新登录',
  ],
  'failure.noSession': [
    'Your sign-in has expired. Please sign in again.',
    '登录已过期，请重新登录',
  ],

  'failure.im': ['The chat service refused this', 'IM 请求失败'],
  'failure.imCredentials': ["Couldn't sign in to the chat service", '获取 IM 凭证失败'],
  'failure.imCredentialsIncomplete': ["Couldn't sign in to the chat service", 'IM 凭证返回不完整'],

  'failure.loginIncomplete': [
    'The sign-in was not completed. Please try again.',
    '登录返回不完整，请重试',
  ],
  'failure.noTextToSign': [
    'The server sent nothing to sign. Please try again.',
    '服务器未返回签名内容，请重试',
  ],
  'failure.primaryWallet': ["Couldn't switch the primary wallet", '切换主钱包失败'],
  'failure.noWalletAddress': ['The server sent no wallet address', '后端未返回钱包地址'],

  'failure.userProfile': ["Couldn't load this profile", '获取用户资料失败'],
  'failure.updateProfile': ["Couldn't save your profile", '更新资料失败'],
  'failure.checkVornaId': ["Couldn't check this ID", 'Vorna ID check failed'],
  'failure.updateVornaId': ["Couldn't change your Vorna ID", '修改 Vorna ID 失败'],
  'failure.updateVornaIdIncomplete': [
    "Couldn't change your Vorna ID: the server sent no new one",
    '修改 Vorna ID 失败：未返回新 ID',
  ],
  'failure.deleteAccount': ["Couldn't delete the account", '删除账户失败'],
  'failure.deleteAccountUnavailable': [
    'Account deactivation is temporarily unavailable. Please try again later.',
    '账号注销服务暂时不可用，请稍后重试',
  ],
  'failure.deleteAccountUnconfirmed': [
    'The server did not confirm that the account is deleted. Please try again later.',
    '服务器未确认账户删除，请稍后重试',
  ],

  'failure.createGroup': ["Couldn't create the group. Please try again.", '创建群组失败，请重试'],
  'failure.groupSettings': ["Couldn't load the group's settings", '获取群设置失败'],
  'failure.updateGroupSettings': ["Couldn't save the group's settings", '修改群设置失败'],
  'failure.updateGroupProfile': ["Couldn't save the group's details", '修改群资料失败'],
  'failure.joinGroup': ["Couldn't join the group", '加入群组失败'],
  'failure.quitGroup': ["Couldn't leave the group", '退出群组失败'],
  'failure.dismissGroup': ["Couldn't disband the group", '解散群组失败'],
  'failure.noKeyword': ['Enter something to search for', '请输入搜索关键词'],

  'failure.uploadAvatar': ["Couldn't upload the picture", '上传头像失败'],
  'failure.uploadImage': ["Couldn't upload the picture", '上传图片失败'],

  'failure.call': ['The call service refused this', '通话请求失败'],
  'failure.liveAccess': ["Couldn't use the room's passcode", '直播间密钥操作失败'],
  'failure.liveIncomplete': ["Couldn't open the live room", '直播间返回不完整'],
  'failure.liveEndUnconfirmed': ['The end of the live was not confirmed', '直播结束未确认'],

  'failure.request': ["That didn't work", '请求失败'],
  'failure.checkUpdate': ["Couldn't check for updates", '检查更新失败'],

  'failure.notAllowed': ['You may not do this', '你没有权限进行此操作'],
  'failure.groupGone': ['This group no longer exists', '该群组已不存在'],
  'failure.notInGroup': ['You are no longer in this group', '你已不在该群组'],
  'failure.personNotInGroup': ['This person is no longer in the group', '对方已不在该群组'],
  'failure.silenced': [
    'You are muted for now. See Settings → Help & feedback.',
    '你已被禁言，详情见「设置 → 帮助与反馈」。',
  ],
  'failure.mutedInGroup': ['You are muted in this group', '你在该群组中被禁言'],
  'failure.messageGone': ['This message is gone', '该消息已不存在'],
  'failure.messageTooOld': ['This message can no longer be recalled', '该消息已超过可撤回时间'],
  'failure.peerTakesNoMessages': ['This person takes no messages from you', '对方不接收你的消息'],
  'failure.notFriends': ['This person is not a friend', '对方不是你的好友'],
  'failure.requestsClosed': ['This person takes no friend requests', '对方不接受好友申请'],
  'failure.personNotFound': ['There is no such person', '找不到该用户'],
} as const satisfies TextTable;
