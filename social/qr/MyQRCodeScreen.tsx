import { StyleSheet, Text } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { buildImUserProfileQrPayload } from './qrPayloadCodec';
import { useAuth } from '@/foundation/session/AuthProvider';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { QrCardPage } from './QrCardPage';

const TEXTS = {
  title: 'myQrCode.title',
  save: 'myQrCode.saveToAlbum',
  saveHint: 'myQrCode.saveHintAndroid',
  saved: 'myQrCode.saved',
  saveFailed: 'myQrCode.saveFailed',
} as const;

export function MyQRCodeScreen() {
  const t = useTexts();
  const { auth } = useAuth();
  const common = commonStylesFor(useAppTheme().theme);
  const hint = (text: string) => <Text style={[common.subText, styles.hint]}>{text}</Text>;
  if (!auth?.accessToken) {
    return <QrCardPage texts={TEXTS} hint={hint(t('myQrCode.notLoggedIn'))} />;
  }
  const userID = auth.im.userId.trim();
  if (!userID) return <QrCardPage texts={TEXTS} hint={hint(t('myQrCode.needImUserId'))} />;
  const { name, vornaId, profileImage } = auth.user;
  const card = {
    userID,
    // The card is made to be shared, so it has no e-mail address.
    name: name || '—',
    about: `@${vornaId?.trim() || userID}`,
    avatar: profileImage || undefined,
    // The chat id never changes, but the Vorna ID may.
    payload: buildImUserProfileQrPayload(userID),
    fileName: `vorna-qr-${userID.replace(/[^\w-]/g, '')}`,
  };
  return <QrCardPage texts={TEXTS} card={card} hint={hint(t('myQrCode.scanHint'))} />;
}

const styles = StyleSheet.create({ hint: { textAlign: 'center' } });
