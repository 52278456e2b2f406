import type { TextTable } from './table';

export const chatTexts = {
  'conversation.empty': ['No conversations yet', '暂无聊天内容'],
  'conversation.emptySub': ['Start a chat or choose from contacts', '发起聊天或从联系人中选择'],
  'conversation.createChat': ['Start Chat', '发起聊天'],
  'conversation.search': ['Search', '搜索'],
  'conversation.scanAdd': ['Scan to add friends', '扫一扫添加好友'],
  'conversation.officialTag': ['Official', '官方'],

  'newChat.tabContacts': ['Contacts', '联系人'],
  'newChat.tabSearchGroup': ['Search Groups', '搜索群'],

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
  'chat.customMessage': ['[Message]', '[消息]'],
  'chat.fileDownloadTitle': ['Downloading file', '正在下载'],
  'chat.fileDownloading': ['Downloading…', '下载中…'],
  'chat.fileOpenExternalFailed': ['Unable to open with a system app', '无法用系统应用打开'],
  'chat.fileOpening': ['Opening…', '打开中…'],
  'chat.fileOpenExternal': ['Open with system app', '系统应用打开'],
  'chat.filePreviewFailed': [
    'Preview failed. Try opening with a system app.',
    '预览失败，请尝试系统应用打开',
  ],
  'chat.filePreviewUnavailable': ['This file cannot be previewed', '无法预览此文件'],
  'chat.filePdfLoading': ['Loading…', '加载中…'],
  'chat.filePdfLoadFailed': ['PDF failed to load', 'PDF 加载失败'],
  'chat.historyStart': ['Beginning of chat history', '已到最早消息'],
  'chat.mutedCannotSend': ['You are muted and cannot send messages', '你已被禁言，无法发送消息'],
  'chat.sendFailMutedHint': [
    'You’re muted in this group, so this wasn’t sent.',
    '你已被禁言，消息未发送',
  ],
  'chat.sendFailRetryHint': ['Not sent. Tap to try again.', '发送失败，点按重试'],
  'chat.sendFailTitle': ['Send failed', '发送失败'],
  'chat.sendFailResendConfirm': ['Resend this message?', '是否重新发送该消息？'],
  'chat.resend': ['Send again', '重新发送'],
  'chat.resendFailed': ['Resend failed, please try again later', '重新发送失败，请稍后重试'],
  'chat.sendRejectedByPeer': [
    'Message sent, but rejected by the recipient.',
    '消息已发出，但被对方拒收了。',
  ],
  'chat.revokedByAdmin': [
    'This message has been removed by an admin. Please abide by our community guidelines.',
    '该消息已由管理员移除，请遵守社区规范',
  ],

  'chatAudio.transcribe': ['Convert to text', '转文字'],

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
  'imagePreview.shareSuccess': ['Shared', '已分享'],
  'imagePreview.shareFailed': ['Couldn’t share', '分享失败'],
  'imagePreview.retryLater': ['Please retry later', '请稍后重试'],
  'imagePreview.zoomOut': ['Zoom out', '缩小'],
  'imagePreview.saveShare': ['Save or share', '保存或分享'],
  'imagePreview.zoomIn': ['Zoom in', '放大'],

  'chatSearch.title': ['Search chat', '查找聊天记录'],
  'chatSearch.searchPlaceholder': ['Search messages', '搜索消息'],
  'chatSearch.hintKeyword': ['Type a word to search this chat', '输入关键词查找聊天记录'],
  'chatSearch.searching': ['Searching…', '搜索中…'],
  'chatSearch.noMessages': ['No matching messages', '没有匹配的消息'],
  'chatSearch.noHistory': ['No messages in this chat', '暂无聊天记录'],
  'chatSearch.msgImage': ['[Image]', '[图片]'],
  'chatSearch.msgVoice': ['[Voice]', '[语音]'],
  'chatSearch.msgVideo': ['[Video]', '[视频]'],
  'chatSearch.msgFile': ['[File]', '[文件]'],
  'chatSearch.msgUnknown': ['[Message]', '[消息]'],

  'aiAssistant.title': ['Vorna AI', 'Vorna AI'],
  'aiAssistant.entrySubtitle': ['Markets, copywriting, and replies', '帮你查行情、写文案、回消息'],
} as const satisfies TextTable;
