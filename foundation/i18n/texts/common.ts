import type { TextTable } from './table';

export const commonTexts = {
  'common.cancel': ['Cancel', '取消'],
  'common.confirm': ['OK', '确定'],
  'common.back': ['Back', '返回'],
  'common.close': ['Close', '关闭'],
  'common.delete': ['Remove', '删除'],
  'common.save': ['Save', '保存'],
  'common.copied': ['Copied!', '已复制！'],
  'common.clear': ['Clear', '清除'],
  'common.rewardUnderReview': ['Reward under review', '奖励审核中'],
  'common.photoLibraryPermissionDenied': [
    'Allow Vorna to add photos in Settings, then try again.',
    '请在系统设置中允许 Vorna 添加照片后重试',
  ],
  'common.photoLibraryUnavailable': [
    "Couldn't access your photo library. Please try again.",
    '无法访问系统相册，请稍后重试',
  ],

  'loading.text': ['Loading…', '加载中…'],
  'loading.pageError': [
    'Page failed to load, please check network and retry',
    '页面加载失败，请检查网络后重试',
  ],
  'loading.networkError': [
    'Network error. Check your connection and retry.',
    '网络异常，请检查网络后重试',
  ],
  'loading.timeoutError': [
    'Loading timed out. Check your network and retry.',
    '加载超时，请检查网络后重试',
  ],
  'loading.serverError': [
    'Service is temporarily unavailable. Try again later.',
    '服务暂时不可用，请稍后重试',
  ],
  'loading.crashedError': ['The page crashed. Tap retry.', '页面已崩溃，请点击重试'],
  'loading.retry': ['Retry', '重试'],
  'loading.noLine': ['Not connected yet', '尚未连接'],
  'loading.noLineSub': [
    'This page fills by itself as soon as there is a connection.',
    '连接成功后，这里会自动显示内容。',
  ],

  'tabs.contacts': ['Contacts', '通讯录'],
  'tabs.chat': ['Messages', '信息'],
  'tabs.live': ['Live', '直播'],
  'tabs.discover': ['Moments', '动态'],
  'tabs.profile': ['Me', '我'],

  'shell.errorTitle': ['Something went wrong', '出了点问题'],
  'shell.errorText': [
    'Vorna hit an unexpected error. Your chats are safe.',
    'Vorna 遇到了意外错误，你的聊天记录不受影响。',
  ],
  'shell.errorRetry': ['Try again', '重试'],
} as const satisfies TextTable;
