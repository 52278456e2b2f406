import type { TextTable } from './table';

export const chatTexts = {
  'conversation.empty': ['No conversations yet', '暂无聊天内容'],
  'conversation.emptySub': ['Start a chat or choose from contacts', '发起聊天或从联系人中选择'],
  'conversation.createChat': ['Start Chat', '发起聊天'],
  'conversation.search': ['Search', '搜索'],
  'conversation.scanAdd': ['Scan to add friends', '扫一扫添加好友'],
  'conversation.officialTag': ['Official', '官方'],

  'chatList.title': ['Chat', '聊天'],
  'chatList.connecting': ['Connecting…', '连接中…'],
  'chatList.newChat': ['New chat', '发起会话'],
  'chatList.pin': ['Pin', '置顶'],
  'chatList.unpin': ['Unpin', '取消置顶'],
  'chatList.mute': ['Mute', '免打扰'],
  'chatList.unmute': ['Notify', '恢复提示'],
  'chatList.markRead': ['Read', '标为已读'],
  'chatList.markUnread': ['Unread', '标为未读'],
  'chatList.delete': ['Delete', '删除'],
  'chatList.deleteAsk': ['Delete the chat “{{name}}”?', '删除与“{{name}}”的聊天？'],
  'chatList.deleteMeans': [
    'Its messages are deleted for you. Others keep theirs.',
    '你的聊天记录将被清除，对方不受影响',
  ],
  'chatList.draft': ['[Draft] ', '[草稿] '],
  'chatList.openFailed': ['Failed to open chat. Please try again.', '发起会话失败，请稍后重试'],
  'chatList.pinFailed': ['Failed to update pin', '置顶设置失败，请重试'],
  'chatList.muteFailed': ['Failed to update notifications', '设置消息免打扰失败，请重试'],
  'chatList.readFailed': ['Failed to update the unread mark', '已读状态设置失败，请重试'],
  'chatList.searchFailed': ['Couldn’t search your chats', '搜索失败，请检查网络后重试'],
  'chatList.deleteFailed': ['Failed to delete chat', '删除会话失败，请重试'],

  'newChat.noFriends': [
    'Find your first friend by their Vorna ID or e-mail address',
    '通过 Vorna ID 或邮箱找到你的第一位好友',
  ],
  'newChat.tabContacts': ['Contacts', '联系人'],
  'newChat.tabSearchGroup': ['Search Groups', '搜索群'],
  'newChat.scan': ['Scan', '扫一扫'],
  'newChat.nameRequired': ['Please enter the Group name', '请输入群名称'],

  'chat.noticesOnly': [
    'Vorna’s notices come here. Answers aren’t read.',
    '这里只接收 Vorna 的通知，回复不会被查看。',
  ],
  'chat.getHelp': ['Get help', '获取帮助'],
  'chat.blockedNotFriend': [
    'You are not friends yet. Messages cannot be sent.',
    '你们还不是好友，无法发送消息',
  ],
  'chat.blockedFriendCheck': [
    'Unable to verify the friendship. Please try again.',
    '暂时无法验证好友关系，请稍后重试',
  ],
  'chat.blockedNotInGroup': [
    'You are no longer in this group. Messages cannot be sent.',
    '你已不在该群聊中，无法发送消息',
  ],
  'chat.blockedGroupCheck': [
    'Unable to verify group membership. Please try again.',
    '暂时无法验证群成员身份，请稍后重试',
  ],
  'chat.groupDissolved': ['This group has been dissolved.', '该群已解散'],
  'chat.customMessage': ['Custom message', '自定义消息'],
  'chat.fileOpenExternalFailed': ['Unable to open with a system app', '无法用系统应用打开'],
  'chat.fileOpening': ['Opening…', '打开中…'],
  'chat.fileDownloadTitle': ['Downloading file', '正在下载'],
  'chat.fileDownloading': ['Downloading…', '下载中…'],
  'chat.fileOpenExternal': ['Open with system app', '系统应用打开'],
  'chat.filePreviewUnavailable': ['This file cannot be previewed', '无法预览此文件'],
  'chat.filePdfLoading': ['Loading…', '加载中…'],
  'chat.filePdfLoadFailed': ['PDF failed to load', 'PDF 加载失败'],
  'chat.historyStart': ['Beginning of chat history', '已到最早消息'],
  'chat.mutedCannotSend': ['You are muted and cannot send messages', '你已被禁言，无法发送消息'],
  'chat.sendFailRetryHint': ['Retry sending', '重试发送'],
  'chat.sendFailTitle': ['Send failed', '发送失败'],
  'chat.sendFailResendConfirm': ['Resend this message?', '是否重新发送该消息？'],
  'chat.notSent': [
    'Your last message may not have been sent. Please look into its chat when you sign in again.',
    '你最后的消息可能未发送，请重新登录后在聊天中查看。',
  ],
  'chat.resend': ['Resend', '重新发送'],
  'chat.resendFailed': ['Resend failed, please try again later', '重新发送失败，请稍后重试'],
  'chat.sendRejectedByPeer': [
    'Message sent, but rejected by the recipient.',
    '消息已发出，但被对方拒收了。',
  ],
  'chat.revokedByAdmin': [
    'This message has been removed by an admin. Please abide by our community guidelines.',
    '该消息已由管理员移除，请遵守社区规范',
  ],

  'chatAudio.transcribe': ['To Text', '转文字'],

  'chatVideo.unplayable': ["Can't play this video", '无法播放视频'],
  'chatVideo.close': ['Close', '关闭'],
  'chatVideo.storageRequiredVideo': [
    'Storage permission is required to save videos',
    '需要存储权限才能保存视频',
  ],
  'chatVideo.cannotSaveToAlbum': [
    "Can't save to the photo library in this environment",
    '当前环境无法保存到相册',
  ],
  'chatVideo.downloadFailedRetry': ['Video download failed. Try again.', '视频下载失败，请重试'],
  'chatVideo.savedToAlbum': ['Video saved to the photo library', '视频已保存到相册'],
  'chatVideo.saveFailedRetry': ['Save failed. Try again.', '保存失败，请重试'],

  'imagePreview.saveImage': ['Save Image', '保存图片'],
  'imagePreview.saveSuccess': ['Image saved to gallery', '已保存到系统相册'],
  'imagePreview.saveFailed': ['Save failed', '保存失败'],
  'imagePreview.retryLater': ['Please retry later', '请稍后重试'],

  'chatSearch.title': ['Chat History', '查找聊天记录'],
  'chatSearch.searchPlaceholder': ['Search all messages', '搜索全部消息'],
  'chatSearch.hintKeyword': [
    'Enter a keyword to search full history in this chat',
    '输入关键词，搜索此会话的全部聊天记录',
  ],
  'chatSearch.searching': ['Searching…', '搜索中…'],
  'chatSearch.noMessages': ['No messages found', '没有找到相关消息'],
  'chatSearch.failed': ['Couldn’t search this chat', '搜索失败，请检查网络后重试'],
} as const satisfies TextTable;
