import { useNavigation } from '@react-navigation/native';
import { useEffect, useRef, useState } from 'react';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { useTexts, type PlainTextKey } from '@/foundation/i18n/texts';
import type { ScreenProps } from '@/foundation/navigation/routes';
import { useAuth } from '@/foundation/session/AuthProvider';
import { fixedColors, typography } from '@/foundation/theme/tokens';
import { whileOnPage } from '@/foundation/navigation/whileOnPage';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { Button } from '@/foundation/ui/Button';
import { Icon } from '@/foundation/ui/Icon';
import { runAfterInteractions } from '@/foundation/ui/page/runAfterInteractions';
import { useAppSafeAreaInsets } from '@/foundation/ui/page/safeArea';
import { Tappable } from '@/foundation/ui/Tappable';
import { CodeCamera } from '@/platform/media/CodeCamera';
import { decodeQrFromAlbumSelection } from '@/platform/media/codeReader';
import { requestMediaPermission } from '@/platform/media/permissions';
import { pickFromAlbum } from '@/platform/media/pickers';
import { openScanResult } from './openScanResult';
import { isRelevantScan, parseScannedText, type ScanResult } from './scanResult';

type CameraState = 'asking' | 'ready' | 'refused' | 'missing';

const NO_CAMERA = {
  asking: 'scanQR.requestingPermission',
  refused: 'scanQR.permissionRequired',
  missing: 'scanQR.noCamera',
} as const satisfies Partial<Record<CameraState, PlainTextKey>>;

/** Undefined when the user gave up; null when the picture shows no code. */
async function decodePickedPhoto(): Promise<string | null | undefined> {
  try {
    const [picture] = await pickFromAlbum({ kinds: ['image'], most: 1 });
    return picture && (await decodeQrFromAlbumSelection(picture.uri));
  } catch (error) {
    console.warn('[scan] picture not read', error);
    return null;
  }
}

/** Reads the code of a person, a group or a wallet, from the camera or from a picture. */
export function ScanQRScreen({ route }: ScreenProps<'ScanQR'>) {
  const wantsAddress = route.params?.walletAddressMode === true;
  const t = useTexts();
  const navigation = useNavigation();
  const { auth } = useAuth();
  const { top, bottom } = useAppSafeAreaInsets();
  const [camera, setCamera] = useState<CameraState>('asking');
  const [isReading, setReading] = useState(false);
  const [isPaused, setPaused] = useState(false);
  // Codes are read faster than the screen renders: the first relevant one ends the scan.
  const isHandled = useRef(false);
  const viewer = { imUserId: auth?.im.userId, vornaId: auth?.user.vornaId };

  useEffect(() => {
    void requestMediaPermission('camera').then((isAllowed) =>
      setCamera(isAllowed ? 'ready' : 'refused'),
    );
  }, []);

  const pause = (isNow: boolean) => {
    isHandled.current = isNow;
    setPaused(isNow);
  };
  const showScannerAlert = (text: PlainTextKey) => {
    pause(true);
    showThemedAlert({
      message: t(text),
      // Scanning goes on however the alert is closed.
      buttons: [{ text: t('common.confirm'), style: 'cancel', onPress: () => pause(false) }],
    });
  };
  const handleScanResult = (result: ScanResult, text: string) => {
    if (result.kind === 'nothing') return showScannerAlert(result.why);
    pause(true);
    navigation.goBack();
    runAfterInteractions(() => void openScanResult(result, text));
  };
  const onCode = (text: string) => {
    if (isHandled.current || isReading) return;
    const result = parseScannedText(text, viewer, wantsAddress);
    if (isRelevantScan(result)) handleScanResult(result, text);
  };
  const chooseFromAlbum = async () => {
    const isThere = whileOnPage();
    setReading(true);
    const text = await decodePickedPhoto();
    setReading(false);
    if (!isThere()) return;
    if (text) handleScanResult(parseScannedText(text, viewer, wantsAddress), text);
    else if (text === null) showScannerAlert('scanQR.albumDecodeFailed');
  };

  return (
    <View style={styles.page}>
      {camera === 'ready' && !isReading && (
        <CodeCamera
          isActive={!isPaused}
          onCode={onCode}
          onUnavailable={() => setCamera('missing')}
        />
      )}
      <View style={[styles.header, { paddingTop: top }]}>
        <Tappable
          aria-label={t('common.back')}
          onPress={() => navigation.goBack()}
          style={styles.tool}
        >
          <Icon name="close-outline" size={28} color={fixedColors.white} />
        </Tappable>
        <Text role="heading" style={styles.title}>
          {t('scanQR.title')}
        </Text>
        <Tappable
          aria-label={t('scanQR.openAlbum')}
          disabled={isReading}
          onPress={() => void chooseFromAlbum()}
          style={styles.tool}
        >
          {isReading ? (
            <ActivityIndicator color={fixedColors.white} />
          ) : (
            <Icon name="images-outline" size={24} color={fixedColors.white} />
          )}
        </Tappable>
      </View>
      <View style={styles.middle}>
        {camera === 'ready' ? (
          <View style={styles.target}>
            {CORNERS.map((corner, index) => (
              <View key={index} style={[styles.corner, corner]} />
            ))}
          </View>
        ) : (
          <>
            <Text style={styles.text}>{t(NO_CAMERA[camera])}</Text>
            {camera !== 'asking' && (
              <Button label={t('scanQR.openAlbum')} onPress={() => void chooseFromAlbum()} />
            )}
          </>
        )}
      </View>
      <Text style={[styles.text, styles.hint, { paddingBottom: bottom + 32 }]}>
        {t('scanQR.albumHint')}
      </Text>
    </View>
  );
}

const EDGE = 3;
const CORNERS = [
  { top: 0, left: 0, borderTopWidth: EDGE, borderLeftWidth: EDGE },
  { top: 0, right: 0, borderTopWidth: EDGE, borderRightWidth: EDGE },
  { bottom: 0, left: 0, borderBottomWidth: EDGE, borderLeftWidth: EDGE },
  { bottom: 0, right: 0, borderBottomWidth: EDGE, borderRightWidth: EDGE },
];

// The page over the camera's picture is white on black in both themes.
const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: fixedColors.black },
  header: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 8 },
  tool: { width: 44, height: 52, alignItems: 'center', justifyContent: 'center' },
  title: {
    flex: 1,
    textAlign: 'center',
    color: fixedColors.white,
    fontSize: typography.title.fontSize,
    fontWeight: '600',
  },
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 20, padding: 24 },
  target: { width: 240, height: 240 },
  corner: { position: 'absolute', width: 28, height: 28, borderColor: fixedColors.white },
  hint: { paddingHorizontal: 32 },
  text: { color: fixedColors.white, ...typography.base, textAlign: 'center' },
});
