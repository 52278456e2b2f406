/*
 * Supplies the English and Chinese wording for scanning a QR code, under scanQR, and for showing
 * and saving one's own, under myQrCode. Both parts cover the steps before the code is usable, such
 * as camera permission or a missing sign-in, as well as the failures after it.
 */
import type { TextTable } from './table';

/**
 * Several scan results need telling apart: selfQr is a user code but the reader's own,
 * isWalletAddress is a readable code of another kind and points to the place that accepts it, and
 * albumDecodeFailed means no code could be read from the picture. invalidAddress states the
 * accepted form, 0x and 40 hex characters, 42 in total.
 */
export const qrTexts = {
  'scanQR.title': ['Scan', '扫一扫'],
  'scanQR.requestingPermission': ['Requesting camera permission…', '正在请求相机权限…'],
  'scanQR.permissionRequired': ['Camera permission is required to scan', '扫码需要相机权限'],
  'scanQR.noCamera': ['No camera available', '没有可用的相机'],
  'scanQR.openAlbum': ['Choose a picture', '从相册选择'],
  'scanQR.albumHint': [
    'Tap the gallery icon to pick an image that contains a QR code',
    '点击相册图标，选择包含二维码的图片',
  ],
  'scanQR.selfQr': ['This is your own QR code', '这是你自己的二维码'],
  'scanQR.invalidCode': ['Not a valid user QR code', '不是有效的用户二维码'],
  'scanQR.isWalletAddress': [
    'This code is a wallet address. To pay there, scan it under My Wallet → Send.',
    '这是钱包收款码。如需付款，请在“我的钱包 → 转账”中扫描。',
  ],
  'scanQR.invalidAddress': [
    'Enter a valid EVM address (0x + 40 hex chars)',
    '请输入有效的 EVM 地址（0x 加 40 位十六进制字符）',
  ],
  'scanQR.albumDecodeFailed': [
    'Could not read a QR code from this image. Try a clearer photo.',
    '无法识别图片中的二维码，请换一张更清晰的图片。',
  ],
  'myQrCode.title': ['My QR code', '我的二维码'],
  'myQrCode.notLoggedIn': ['Sign in to generate your QR code', '登录后即可生成你的二维码'],
  'myQrCode.needImUserId': [
    'Chat account isn’t ready. Sign in again or try later.',
    '聊天账号尚未就绪，请重新登录或稍后再试。',
  ],
  'myQrCode.scanHint': ['Scan the QR code to add me as a friend', '扫描二维码，加我为好友'],
  'myQrCode.saveToAlbum': ['Save to gallery', '保存到相册'],
  'myQrCode.saveHintAndroid': [
    'Allow storage/photos access if the system asks',
    '如系统询问，请允许访问存储或照片',
  ],
  'myQrCode.saved': ['Saved to gallery', '已保存到相册'],
  'myQrCode.saveFailed': [
    "Couldn't save the QR code. Please try again.",
    '二维码保存失败，请重试。',
  ],
} as const satisfies TextTable;
