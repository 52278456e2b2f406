/*
 * Holds the wording of failed sign-ins as pairs of strings, English first and Chinese second, with
 * no logic of its own. Keys under loginAlert supply titles, bodies and button labels for alerts,
 * including those for a deactivated account; keys under loginError supply the explanation of what
 * failed, split by sign-in method. A specific cause has its own entry, and each method also has a
 * Generic entry for failures without a closer match. Some loginError entries are fragments meant
 * to follow another text rather than stand alone. The import is type-only, so it is erased and
 * loading this module pulls in nothing at run time.
 */
import type { TextTable } from './table';

/**
 * Position decides the language, so swapping a pair still compiles but shows the wrong one. Names
 * in double braces must be spelled the same in both strings: with code 401, codeSuffix becomes
 * "(code: 401)" in either language. errorDetails and serverReturned begin with two line breaks,
 * which leave a blank line after the text they are appended to; codeSuffix brings no space of its
 * own. accountStatusAbnormalBody ends in a colon because a contact is expected after it, while
 * accountStatusAppealBody is complete as it stands. walletGeneric takes the wallet's name as
 * {{wallet}}, whereas the OKX entries have theirs written in.
 */
export const loginTexts = {
  'loginAlert.title': ['Login Failed', '登录失败'],
  'loginAlert.defaultMessage': ['Please try again', '请稍后重试'],
  'loginAlert.accountStatusTitle': ['Account deactivated', '账号已停用'],
  'loginAlert.accountStatusAbnormal': [
    'Your account status is abnormal. Please contact customer support.',
    '您的账号状态异常，请联系客服处理。',
  ],
  'loginAlert.accountStatusAbnormalBody': [
    'Your account has been deactivated and cannot be used.\nPlease contact support:',
    '您的账号已被停用，无法继续使用。\n请联系客服处理：',
  ],
  'loginAlert.accountStatusAppealBody': [
    'Your account has been deactivated and cannot be used.\nIf you disagree with this penalty, you can submit an appeal within the appeal window.',
    '您的账号已被停用，无法继续使用。\n如对处罚有异议，可在申诉期限内提交申诉。',
  ],
  'loginAlert.accountStatusGotIt': ['Got it', '我知道了'],
  'loginAlert.appeal': ['Appeal', '申诉'],
  'loginAlert.penaltyDetailLine': [
    'Penalty: {{penalty}}, reason: {{reason}}',
    '处罚：{{penalty}}，原因：{{reason}}',
  ],
  'loginAlert.contactSupport': ['Contact support', '联系客服'],
  'loginAlert.copySupportEmail': ['Copy email', '复制邮箱'],
  'loginAlert.supportEmailLabel': ['Official support email', '官方客服邮箱'],
  'loginAlert.supportEmailCopied': ['Support email copied', '客服邮箱已复制'],
  'loginAlert.supportMailSubject': ['Account deactivation inquiry', '账号停用咨询'],
  'loginAlert.walletPickerTitle': ['Choose a wallet', '选择钱包'],
  'loginAlert.walletUnavailableTitle': ['Unable to open the wallet', '无法打开钱包'],

  'loginError.errorDetails': ['\n\nError details: {{message}}', '\n\n错误详情：{{message}}'],
  'loginError.serverReturned': ['\n\nServer response: {{message}}', '\n\n服务端返回：{{message}}'],
  'loginError.codeSuffix': ['(code: {{code}})', '(code: {{code}})'],
  'loginError.walletconnectNetwork': [
    'Network error while connecting WalletConnect. Check your connection and try again, or sign in with another method.',
    '当前网络异常，连接 WalletConnect 失败。请检查网络后重试，或使用其它方式登录。',
  ],
  'loginError.walletconnectGeneric': [
    'WalletConnect sign-in failed. Please use another method.',
    'WalletConnect 登录失败，请使用其它方式登录。',
  ],
  'loginError.googleDeveloper': [
    'Google sign-in is misconfigured (DEVELOPER_ERROR). In the GCP project vornax, create an [Android type] OAuth client (not Desktop/Installed) with:\n· Package name {{packageName}}\n· SHA-1 {{sha1}}\n· Use the web-type client as Web Client ID (already configured)\nDo not put the Android Client ID into the app code.',
    'Google 登录配置不匹配（DEVELOPER_ERROR）。请在 GCP 项目 vornax 创建【Android 类型】OAuth 客户端（不是桌面/Installed），并填写：\n· 包名 {{packageName}}\n· SHA-1 {{sha1}}\n· Web Client ID 使用 web 类型客户端（App 已配置）\n勿将 Android Client ID 写入 App 代码。',
  ],
  'loginError.googleDenied401': [
    'Google sign-in was rejected by the server (401). Usually idToken verification failed: clientId/project mismatch, the OAuth client was not created correctly in Google Cloud, the consent screen/test users are not configured, or the user-center Google audience allowlist is out of sync.',
    'Google 登录被服务端拒绝（401）。通常是服务端校验 idToken 失败：clientId/项目不匹配、未在 Google Cloud 正确创建 OAuth 客户端、同意屏幕/测试用户未配置，或 user-center 的 Google audience 白名单未同步。',
  ],
  'loginError.googleServerUnreachable': [
    'Google account authorized, but connecting to the Vorna server failed. Turn off VPN/proxy, confirm your phone browser can open {{host}}, then retry.',
    'Google 账号授权已成功，但连接 Vorna 服务器失败。请先关闭 VPN/代理，确认手机浏览器能打开 {{host}} 后重试。',
  ],
  'loginError.googleNoPlayServices': [
    'This device does not support Google sign-in (Google Play services missing). Please use another method.',
    '当前设备不支持 Google 登录（缺少 Google Play 服务）。请使用其它方式登录。',
  ],
  'loginError.googleNoIdToken': [
    'Google account authorized, but no idToken was returned. Make sure the Web Client ID in Google Cloud (vornax) belongs to the same project as the current Android client (package name + SHA-1).',
    'Google 账号已授权，但未返回 idToken。请确认 Google Cloud（vornax）中 Web Client ID 与当前 Android 客户端（包名 + SHA-1）属于同一项目。',
  ],
  'loginError.googleGeneric': [
    'Google sign-in failed. Please use another method.',
    'Google 登录失败，请使用其它方式登录。',
  ],
  'loginError.appleEmailLinked': [
    'This Apple account email is already linked to another account. Use a different Apple account or contact the admin.',
    '该 Apple 账号邮箱已关联到其他账号，请更换 Apple 账号或联系管理员。',
  ],
  'loginError.appleNotConfigured': [
    'Apple sign-in is not configured yet. Try again later or contact the admin.',
    'Apple 登录服务尚未完成配置，请稍后再试或联系管理员。',
  ],
  'loginError.appleInvalidCredential': [
    'Apple sign-in credential is invalid or expired. Please authorize again.',
    'Apple 登录凭证无效或已过期，请重新授权后再试。',
  ],
  'loginError.appleServerUnreachable': [
    'Apple account authorized, but connecting to the Vorna server failed. Check your connection and retry.',
    'Apple 账号授权已成功，但连接 Vorna 服务器失败。请检查网络后重试。',
  ],
  'loginError.appleGeneric': [
    'Apple sign-in failed. Please retry or use another method.',
    'Apple 登录失败，请重试或使用其他方式登录。',
  ],
  'loginError.okxInvalidCallback': [
    'OKX sign-in callback is invalid. Please try again',
    'OKX 登录回调参数无效，请重试',
  ],
  'loginError.okxSignFailed': ['OKX signing failed. Please try again', 'OKX 签名失败，请重试'],
  'loginError.okxNoProvider': [
    'Open inside the OKX app to complete sign-in',
    '请在 OKX App 内打开并完成登录',
  ],
  'loginError.okxGeneric': [
    'OKX sign-in failed. Please use another method.',
    'OKX 登录失败，请使用其它方式登录。',
  ],
  'loginError.walletNotFound': [
    'No wallet was found there. Make sure that the app is installed and try again inside it.',
    '未检测到钱包环境，请确认已安装并在钱包 App 内重试',
  ],
  'loginError.walletExpired': [
    'This took too long. Go back and start again.',
    '登录会话已过期，请返回重新发起登录',
  ],
  'loginError.walletInvalidCallback': [
    "The wallet's answer can't be used. Start again.",
    '登录回调无效，请重新发起登录',
  ],
  'loginError.walletSignFailed': ['The wallet did not sign. Try again.', '登录签名失败，请重试'],
  'loginError.okxExpired': [
    'This took too long. Choose OKX once more.',
    '登录状态已失效，请重新点击 OKX 登录',
  ],
  'loginError.walletGeneric': [
    '{{wallet}} sign-in failed. Please use another method.',
    '{{wallet}} 登录失败，请使用其它方式登录。',
  ],
} as const satisfies TextTable;
