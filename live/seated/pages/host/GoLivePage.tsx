import { useState } from 'react';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { removeLiveRoomAccess, setLiveRoomAccess } from '@/foundation/api/live/roomAccess';
import { AppError } from '@/foundation/errors/appError';
import { errorText } from '@/foundation/errors/errorText';
import { t as say, useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { ScreenHeader } from '@/foundation/ui/page/ScreenHeader';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { useAction } from '@/foundation/ui/useAction';
import { liveColors } from '@/live/liveColors';
import { runLiveOperation } from '@/live/seated/stores/runLiveOperation';
import type { LiveUser } from '@/platform/liveRooms/records';
import { useBackHandler } from '@/live/useBackHandler';
import { BeforeLiveContent } from '@/live/seated/panels/beforeLive/BeforeLiveContent';
import {
  hasValidAccessCode,
  noLiveSettings,
  type LiveSettings,
} from '@/live/seated/panels/beforeLive/liveSettings';
import { SeatedPicture } from '@/live/seated/SeatedPicture';
import { useDeviceState } from '@/live/seated/stores/deviceState';
import { useLiveListState } from '@/live/seated/stores/liveListState';

interface GoLivePageProps {
  me: LiveUser;
  onBack(): void;
}

/** The id of the seat layout: a grid that grows with the number of guests. */
const GRID = 600;

/** Sets the access code before the room is created, so that nobody can enter without it. */
async function handleConfigureLiveAccess(
  liveID: string,
  { isPrivate, accessCode }: LiveSettings,
): Promise<void> {
  try {
    await (isPrivate ? setLiveRoomAccess(liveID, accessCode.trim()) : removeLiveRoomAccess(liveID));
  } catch (error) {
    console.warn('[AnchorPage] access', error);
    throw new AppError('access', 'seated.anchor.accessSetupFailed');
  }
}

function throwCreateLiveFailed(reason: unknown): never {
  const error = errorText(reason, 'seated.anchor.unknownError');
  throw new AppError('failed', (t) => t('seated.anchor.createLiveFailed', { error }));
}

/** The form for a new live. The page changes once the room exists. */
export function GoLivePage({ me, onBack }: GoLivePageProps) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const { createLive } = useLiveListState();
  const [settings, setSettings] = useState(noLiveSettings);
  // A host's room keeps its name from live to live.
  const liveID = `live_${me.userID}`;
  const start = useAction(async () => {
    if (!hasValidAccessCode(settings)) {
      return showToast({ type: 'error', text1: say('seated.beforeLive.accessCodeTooShort') });
    }
    await handleConfigureLiveAccess(liveID, settings);
    const liveInfo = {
      liveID,
      liveName: settings.title.trim() || me.userName || me.nickname || say('seated.anchor.myLive'),
      ...(settings.coverURL && { coverURL: settings.coverURL }),
      isPublicVisible: true,
      isSeatEnabled: true,
      seatMode: 'APPLY',
      seatLayoutTemplateID: GRID,
      keepOwnerOnSeat: true,
    };
    await runLiveOperation(createLive, { liveInfo }).catch(throwCreateLiveFailed);
  }, 'seated.toast.operationFailed');
  // While the live is starting, back does nothing: the host can end it in the room.
  const back = () => {
    if (!start.isRunning) onBack();
  };
  useBackHandler(back);
  return (
    <View style={commonStylesFor(theme).page}>
      <ScreenHeader
        title={t('live.lobby.goLive')}
        onBack={back}
        backgroundColor={theme.v9.bgPage}
        bordered={false}
      />
      <BeforeLiveContent
        settings={settings}
        onChange={setSettings}
        preview={<Preview userID={me.userID} />}
        isStarting={start.isRunning}
        onStartLive={() => void start.run()}
      />
    </View>
  );
}

function Preview({ userID }: { userID: string }) {
  const t = useTexts();
  const { cameraLastError = 'NO_ERROR' } = useDeviceState();
  return (
    <View style={[StyleSheet.absoluteFill, styles.preview]}>
      {cameraLastError === 'NO_ERROR' ? (
        <ActivityIndicator color={liveColors.text} />
      ) : (
        <Text style={styles.off}>{t('seated.anchor.videoClosed')}</Text>
      )}
      <SeatedPicture userID={userID} />
    </View>
  );
}

const styles = StyleSheet.create({
  off: { color: liveColors.quiet, ...typography.base },
  preview: { alignItems: 'center', justifyContent: 'center', backgroundColor: liveColors.rest },
});
