import type { TextTable } from './table';

export const callsTexts = {
  'call.callFailed': ['Call failed, please try again', '发起通话失败，请稍后重试'],
  'call.callUnavailable': ['Calls aren’t available right now', '暂时无法通话'],
  'call.failedHint': [
    'Possible reasons: the other party is not logged in or there is a network issue. Please ensure they have the app open and try again.',
    '可能原因：对方未登录或网络异常，请确认对方已打开应用并重试。',
  ],
  'call.notReady': [
    'Calling service is not ready yet. Please wait a moment or sign in again.',
    '通话服务尚未就绪，请稍候再试或重新登录。',
  ],
  'call.loginFailed': [
    'Failed to sign in to calling service. Please sign in again and retry.',
    '通话服务登录失败，请重新登录后再试。',
  ],
  'call.iosDisabled': [
    'Calling is not enabled on this iOS build. Use Android or enable the CallKit flag.',
    '当前 iOS 版本暂未开启通话功能，请使用 Android 或开启 CallKit 开关后再试。',
  ],
  'call.missedVoice': ['Missed voice call', '未接语音通话'],
  'call.missedCall': ['Missed call', '未接来电'],
  'call.canceled': ['Canceled', '已取消'],
  'call.hangup': ['Call ended', '通话已结束'],
  'call.callMessage': ['Call message', '通话消息'],

  'livekitCall.peer': ['Peer', '对方'],
  'livekitCall.incoming': ['Incoming…', '来电中…'],
  'livekitCall.calling': ['Calling…', '呼叫中…'],
  'livekitCall.tapToReturn': ['Tap to return to call', '轻触返回通话'],
  'livekitCall.cameraPermissionRequired': [
    'Camera permission is required to enable video',
    '需要相机权限才能开启视频',
  ],
  'livekitCall.mic': ['Mic', '麦克风'],
  'livekitCall.speaker': ['Speaker', '扬声器'],
  'livekitCall.switchToVideo': ['Video', '切换视频'],
  'livekitCall.camera': ['Camera', '镜头'],
  'livekitCall.end': ['End', '结束'],
  'livekitCall.me': ['Me', '我'],
  'livekitCall.peerVideo': ["{{peer}}'s video", '{{peer}} 的画面'],
  'livekitCall.audioCallDuration': ['Voice call · {{duration}}', '语音通话 · {{duration}}'],
} as const satisfies TextTable;
