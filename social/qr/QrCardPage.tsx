import { useNavigation } from '@react-navigation/native';
import { useRef, type ReactNode, type RefObject } from 'react';
import { ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useTexts, type PlainTextKey } from '@/foundation/i18n/texts';
import { SaveImageError, saveImageToAlbum } from '@/foundation/media/images';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { fixedColors } from '@/foundation/theme/tokens';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { SystemImAvatar } from '@/foundation/ui/people/Avatar';
import { wholeNameStyle } from '@/foundation/ui/people/namesShown';
import { handleImageUrl } from '@/foundation/ui/people/avatarRules';
import { Button } from '@/foundation/ui/Button';
import { useAppSafeAreaInsets } from '@/foundation/ui/page/safeArea';
import { ScreenHeader } from '@/foundation/ui/page/ScreenHeader';
import { SvgQrCode } from '@/foundation/ui/SvgQrCode';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { useAction } from '@/foundation/ui/useAction';
import { captureView } from '@/platform/device/captureView';
import { DrawnPicture } from '@/platform/media/DrawnPicture';

interface QrTexts {
  title: PlainTextKey;
  save: PlainTextKey;
  saveHint: PlainTextKey;
  saved: PlainTextKey;
  saveFailed: PlainTextKey;
}

interface QrCard {
  userID?: string;
  name: string;
  /** Below the name. */
  about?: string;
  avatar?: string;
  payload: string;
  fileName: string;
}

interface QrCardPageProps {
  texts: QrTexts;
  /** The person or group of the code; without it nothing can be shown or saved. */
  card?: QrCard;
  /** Below the code, or alone where there is no card. */
  hint: ReactNode;
}

const MAX_QR_SIDE = 240;
const MIN_QR_SIDE = 140;
const AROUND_THE_CODE = 260;
const SHARPNESS = 3;

/** Returns the text of the outcome. */
async function saveToAlbum(view: RefObject<View | null>, fileName: string, texts: QrTexts) {
  try {
    const [width, height] = await new Promise<number[]>((resolve) =>
      view.current?.measure((_x, _y, ...size) => resolve(size)),
    );
    const sharp = (side = 0) => Math.round(SHARPNESS * side) || undefined;
    const picture = { width: sharp(width), height: sharp(height), fileName };
    await saveImageToAlbum(await captureView(view, picture));
    return { isSaved: true, text: texts.saved };
  } catch (error) {
    console.warn('[qr] card not saved', error);
    const isRefused = error instanceof SaveImageError && error.code === 'permission_denied';
    const text: PlainTextKey = isRefused ? 'common.photoLibraryPermissionDenied' : texts.saveFailed;
    return { isSaved: false, text };
  }
}

/** A card that others scan, and that can be kept as a picture. */
export function QrCardPage({ texts, card, hint }: QrCardPageProps) {
  const t = useTexts();
  const navigation = useNavigation();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const { height } = useWindowDimensions();
  const { top, bottom } = useAppSafeAreaInsets();
  const view = useRef<View>(null);
  const room = Math.floor(height - top - bottom - AROUND_THE_CODE);

  const saving = useAction(async (fileName: string) => {
    const { isSaved, text } = await saveToAlbum(view, fileName, texts);
    if (isSaved) showToast({ type: 'success', text1: t(text) });
    else showThemedAlert({ message: t(text) });
  }, texts.saveFailed);
  return (
    <View style={common.page}>
      <ScreenHeader
        title={t(texts.title)}
        onBack={() => navigation.goBack()}
        backgroundColor={theme.v9.bgPage}
        bordered={false}
      />
      <ScrollView bounces={false} contentContainerStyle={[common.body, styles.body]}>
        {card ? (
          <View ref={view} collapsable={false} style={[common.card, styles.card]}>
            {card.avatar ? (
              <DrawnPicture uri={handleImageUrl(card.avatar)} style={styles.avatar} />
            ) : (
              <SystemImAvatar userId={card.userID} name={card.name} size={64} />
            )}
            <View style={styles.names}>
              <Text style={[wholeNameStyle(card.name, common), styles.name]}>{card.name}</Text>
              {card.about ? (
                <Text numberOfLines={1} style={common.subText}>
                  {card.about}
                </Text>
              ) : null}
            </View>
            <View style={[styles.code, { borderColor: theme.v9.divider }]}>
              <SvgQrCode
                value={card.payload}
                size={Math.max(MIN_QR_SIDE, Math.min(MAX_QR_SIDE, room))}
                logoUri={card.avatar}
              />
            </View>
            {hint}
          </View>
        ) : (
          hint
        )}
        {card && (
          <>
            <Button
              block
              icon="download-outline"
              label={t(texts.save)}
              loading={saving.isRunning}
              onPress={() => void saving.run(card.fileName)}
            />
            <Text style={[common.subText, styles.saveHint]}>{t(texts.saveHint)}</Text>
          </>
        )}
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create({
  body: { flexGrow: 1, justifyContent: 'center' },
  card: { alignItems: 'center', gap: 14, paddingVertical: 24 },
  avatar: { width: 64, height: 64, borderRadius: 32 },
  name: { textAlign: 'center' },
  names: { alignItems: 'center', gap: 2, maxWidth: '100%' },
  saveHint: { textAlign: 'center' },
  code: { padding: 8, borderWidth: 1, borderRadius: 12, backgroundColor: fixedColors.white },
});
