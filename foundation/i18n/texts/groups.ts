import type { TextTable } from './table';

export const groupsTexts = {
  'groupCreate.groupIdDuplicated': [
    'This group ID is taken. Try another one.',
    '群 ID 已被使用，请换一个',
  ],
  'groupCreate.groupIdCharsetHint': [
    'Use English letters, numbers, and common symbols, up to 48 characters. It cannot start with @TGS. Leave it empty to generate one automatically.',
    '群 ID 仅支持英文、数字和常见符号，最长 48 个字符，且不能以 @TGS 开头。留空将自动生成。',
  ],

  'groupSetting.groupTypeWork': ['Work', '工作'],
  'groupSetting.groupTypeMeeting': ['Meeting', '会议'],
  'groupSetting.groupTypePublic': ['Public', '公开'],
  'groupSetting.groupTypeCommunity': ['Community', '社群'],
  'groupSetting.groupTypeLive': ['Live room', '直播群'],
  'groupSetting.memberCount': ['{{count}} members', '{{count}} 人'],
  'groupSetting.groupNameUpdateFailed': [
    'Failed to update the group name. Please try again.',
    '修改群聊名称失败，请重试',
  ],
  'groupSetting.searchChatContent': ['Search chat content', '查找聊天内容'],
  'groupSetting.groupApplication': ['Application Review', '申请审核'],
  'groupSetting.inviteMembers': ['Invite members', '邀请成员'],
  'groupSetting.searchMembers': ['Search members', '搜索成员'],
  'groupSetting.nobodyFound': ['Nobody here goes by that name', '没有找到相关成员'],
  'groupSetting.membersFailed': ['The members couldn’t be loaded', '群成员加载失败'],
  'groupSetting.muteForDay': ['for one day', '一天'],
  'groupSetting.removeMember': ['Remove from group', '移出群组'],
  'groupSetting.removeAction': ['Remove', '移出'],
  'groupSetting.removeConfirm': ['Remove {{name}} from this group?', '确定将{{name}}移出群组吗？'],
  'groupSetting.transferConfirm': [
    'Make {{name}} the owner of this group?',
    '确定将群主转让给{{name}}吗？',
  ],
  'groupSetting.transferred': ['{{name}} is the owner now', '群主已转让给{{name}}'],
  'groupSetting.historyCleared': ['Chat history cleared', '聊天记录已清除'],
  'groupSetting.groupQrCode': ['Group QR Code', '群二维码'],
  'groupSetting.disableGroupQr': ['Stop showing the group QR code', '停止展示群二维码'],
  'groupSetting.disableGroupQrConfirm': [
    'This phone stops showing the group QR code. Codes that were shared before keep working.',
    '本机将不再展示群二维码，已分享的二维码仍可继续使用。',
  ],
  'groupSetting.allowViewMemberProfile': ['Allow viewing member profiles', '允许查看成员资料'],
  'groupSetting.allowMemberContact': [
    'Allow member chats and friend requests',
    '允许成员私聊与加好友',
  ],
  'groupSetting.memberPermissionsBothOpen': [
    "Members can view each other's profiles and Vorna IDs, start chats, and send friend requests.",
    '群成员可以查看彼此的资料与 Vorna ID，并发起私聊和好友申请。',
  ],
  'groupSetting.memberPermissionsProfileClosed': [
    "Members cannot see each other's Vorna ID, gender, region, or bio.",
    '群成员之间将看不到 Vorna ID、性别、地区和个性签名。',
  ],
  'groupSetting.memberPermissionsContactClosed': [
    'Members cannot start private chats or send friend requests, and Vorna IDs are hidden. Existing friends are unaffected.',
    '关闭后，成员之间无法私聊和加好友，也无法查看对方的 Vorna ID。已是好友的成员不受影响。',
  ],
  'groupSetting.memberPermissionsBothClosed': [
    'Members only see avatars and nicknames. Private chats, friend requests, and Vorna IDs are unavailable. Existing friends are unaffected.',
    '群成员之间只能看到头像和昵称，无法私聊、加好友或查看 Vorna ID。已是好友的成员不受影响。',
  ],
  'groupSetting.memberPermissionsSaveFailed': [
    'Failed to save member permissions. Please try again.',
    '保存群成员权限失败，请重试',
  ],
  'groupSetting.changeFailed': ['That didn’t work. Please try again.', '操作失败，请稍后重试'],
  'groupSetting.dismissSuccess': ['Group disbanded', '群聊已解散'],
  'groupSetting.dismissFailed': [
    'Failed to disband the group. Please try again.',
    '解散群聊失败，请重试',
  ],
  'groupSetting.leaveSuccess': ['Left the group', '已退出群聊'],
  'groupSetting.ownerCannotLeave': [
    'This group is yours now. Hand it over before you leave.',
    '你已成为群主，请先转让群主再退出',
  ],
  'groupSetting.leaveFailed': [
    'Couldn’t leave the group. Please try again.',
    '退出群聊失败，请稍后重试',
  ],
  'groupSetting.memberContactDisabled': [
    'The group owner disabled private chats and friend requests',
    '群主已关闭群内私聊与加好友',
  ],

  'groupQr.title': ['Group QR Code', '群二维码'],
  'groupQr.saveToAlbum': ['Save to Album', '保存到相册'],
  'groupQr.saveHintAndroid': [
    'If saving fails, please check photo library permission',
    '如保存失败，请检查相册权限',
  ],
  'groupQr.saved': ['Saved to album', '已保存到相册'],
  'groupQr.saveFailed': ['Failed to save. Please try again later.', '保存失败，请稍后重试'],
  'groupQr.enabledHint': [
    'This QR code is active. Scanning it opens the group preview.',
    '二维码已启用，扫码可打开群预览。',
  ],
  'groupQr.disabledHint': [
    'The group QR code is turned off on this phone',
    '本机已停止展示群二维码',
  ],

  'groupAnnouncement.updated': [
    '[Group Notice] The owner updated the notice',
    '[群公告] 群主更新了公告',
  ],
  'groupAnnouncement.updatedForAll': [
    '[Group Notice] @All The owner updated the notice',
    '[群公告] @所有人 群主更新了公告',
  ],
  'groupAnnouncement.cleared': [
    '[Group Notice] The owner cleared the notice',
    '[群公告] 群主清空了公告',
  ],
  'groupAnnouncement.title': ['Group Notice', '群公告'],
  'groupAnnouncement.editShort': ['Edit', '修改'],
  'groupAnnouncement.publishedAt': ['Posted {{time}}', '发布于 {{time}}'],
  'groupAnnouncement.emoji': ['Emoji', '表情'],
  'groupAnnouncement.link': ['Link', '链接'],
  'groupAnnouncement.numberedList': ['Numbered List', '数字列表'],
  'groupAnnouncement.bulletList': ['Bullet List', '符号列表'],
  'groupAnnouncement.insertLinkTitle': ['Insert Link', '插入链接'],
  'groupAnnouncement.linkPlaceholder': [
    'Enter a URL (e.g. https://example.com)',
    '请输入链接，例如 https://example.com',
  ],
  'groupAnnouncement.linkInvalid': [
    'Invalid link, please enter a correct URL',
    '链接无效，请输入正确的 URL',
  ],
  'groupAnnouncement.content': ['Notice Content', '公告内容'],
  'groupAnnouncement.contentPlaceholder': [
    'Enter notice content. Line breaks, emoji, links, numbered lists, and bullet lists are supported.',
    '请输入公告内容，支持换行、表情、链接、数字列表和符号列表',
  ],
  'groupAnnouncement.notifyAll': ['@all', '@所有人'],
  'groupAnnouncement.notifyAllHint': [
    'When enabled, the system prompt includes a group-wide mention.',
    '开启后会附带全员提醒文案。',
  ],
  'groupAnnouncement.edit': ['Edit Group Notice', '修改群公告'],
  'groupAnnouncement.write': ['Write a notice', '发布公告'],
  'groupAnnouncement.viewDetail': ['Details', '详情'],
  'groupAnnouncement.chatSummary': ['Notice: {{summary}}', '公告：{{summary}}'],
  'groupAnnouncement.emptyTitle': ['No group notice', '暂无群公告'],
  'groupAnnouncement.emptyText': [
    'The owner or admins can publish one and it will appear here.',
    '群主或管理员发布后，会在这里展示完整内容。',
  ],
  'groupAnnouncement.contentRequired': ['Please enter notice content', '请输入公告内容'],
  'groupAnnouncement.saveFailed': ['Failed to save group notice', '保存群公告失败'],
  'groupAnnouncement.clear': ['Clear notice', '清空公告'],
  'groupAnnouncement.clearConfirm': ['Clear the current group notice?', '确定清空当前群公告吗？'],
  'groupAnnouncement.justNow': ['Just now', '刚刚'],

  'searchJoinGroup.title': ['Search to Join Group', '搜索进群'],
  'searchJoinGroup.keywordPlaceholder': ['Search group name or ID', '搜索群名称或群 ID'],
  'searchJoinGroup.begin': [
    'Find a group by its name or its ID',
    '输入群名称或群 ID，找到想加入的群',
  ],
  'searchJoinGroup.join': ['Join', '加入'],
  'searchJoinGroup.joinDisabled': ['Not Available', '禁止加入'],
  'searchJoinGroup.alreadyInGroup': ['You are already in this group', '已加入该群'],
  'searchJoinGroup.joined': ['You are in the group', '已加入群聊'],
  'searchJoinGroup.open': ['Open', '打开'],
  'searchJoinGroup.waiting': ['Requested', '待审批'],
  'searchJoinGroup.enterKeyword': ['Please enter group name or ID', '请输入群名称或群 ID'],
  'searchJoinGroup.applySentWaitApproval': [
    'Join request sent. Please wait for an admin to approve.',
    '入群申请已发送，请等待管理员审批',
  ],
  'searchJoinGroup.joinFailed': [
    'Failed to join, please check group ID or try again later',
    '加入失败，请检查群组 ID 或稍后重试',
  ],
  'searchJoinGroup.groupDisableJoin': [
    'This group does not allow users to join voluntarily',
    '当前群组禁止主动入群',
  ],
  'searchJoinGroup.noResults': ['Group not found', '未找到该群组'],
  'searchJoinGroup.searchFailed': ['Search failed, please try again later', '搜索失败，请稍后重试'],
  'searchJoinGroup.memberCount': ['{{count}} members', '{{count}}人'],

  'groupApplication.title': ['Group Applications', '入群申请'],
  'groupApplication.empty': ['No more pending join requests', '暂无更多待审批的入群申请'],
  'groupApplication.invitedBy': ['Invited by {{name}}', '{{name}}邀请进群'],
  'groupApplication.applyToJoin': ['Applied to join', '申请加入群聊'],
  'groupApplication.approve': ['Approve', '同意'],
  'groupApplication.reject': ['Reject', '拒绝'],
  'groupApplication.loadFailed': [
    'Failed to load group applications. Please try again.',
    '加载入群申请失败，请稍后重试',
  ],
  'groupApplication.approveFailed': ['Approve failed', '同意失败'],
  'groupApplication.answered': [
    'Another admin has answered this request already',
    '其他管理员已处理该申请',
  ],
  'groupApplication.rejectFailed': ['Reject failed', '拒绝失败'],
  'groupApplication.pendingTipPrefix': [
    'New members applied to join the group. ',
    '有新成员申请加入群聊 ',
  ],
  'groupApplication.pendingTipAction': ['Review', '去处理'],

  'inviteToGroup.title': ['Group Invite', '群组邀请'],
  'inviteToGroup.search': ['Search', '搜索'],
  'inviteToGroup.empty': [
    'No friends to invite (friends are already in the group)',
    '暂无可邀请的好友（好友已在群内）',
  ],
  'inviteToGroup.noResults': ['No matching friends', '没有找到相关好友'],
  'inviteToGroup.inviteCount': ['Invite ({{count}})', '邀请 ({{count}})'],
  'inviteToGroup.inviteSuccess': ['Invite successful', '邀请成功'],
  'inviteToGroup.allPending': [
    '{{count}} submitted, waiting for admin approval',
    '已提交 {{count}} 人，等待群管理审批',
  ],
  'inviteToGroup.joined': ['{{count}} joined', '{{count}} 人已加入'],
  'inviteToGroup.waiting': ['{{count}} pending approval', '{{count}} 人待审批'],
  'inviteToGroup.and': [', ', '，'],
  'inviteToGroup.refusedByAll': [
    '{{names}} can’t be added: their privacy settings don’t allow it',
    '{{names}} 的隐私设置不允许被拉入群聊',
  ],
  'inviteToGroup.refused': ['{{count}} couldn’t be added', '{{count}} 人未能加入'],
  'inviteToGroup.inviteFailed': ['Invite failed', '邀请失败'],
} as const satisfies TextTable;
