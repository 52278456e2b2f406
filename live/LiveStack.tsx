import { useNavigation, type NavigationProp } from '@react-navigation/native';
import { useCallback, useEffect, useState } from 'react';
import { isLiveKitLiveEnabled } from '@/foundation/config/appConfig';
import { useTexts } from '@/foundation/i18n/texts';
import type { MainTabRoutes } from '@/foundation/navigation/routes';
import { lazyScreen } from '@/foundation/navigation/lazyScreen';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { Page } from '@/foundation/ui/page/Page';
import { isSimulator } from '@/platform/device/simulator';
import { nativeMethod } from '@/platform/config/nativeMethods';
import { LiveScreen } from './LiveKitLiveScreen';
import type { Visit } from './visit/liveVisit';

/** The kind of live that this device and build support. */
const chooseLivePath = () =>
  isSimulator ? 'simulator' : isLiveKitLiveEnabled() ? 'liveKit' : 'seated';

const LiveStackContent = lazyScreen(
  async () => (await import('./seated/pages/LiveStackContent')).LiveStackContent,
);

/** The tab "Live". Its kind is chosen when it opens, and stays. */
export function LiveStack() {
  const [path] = useState(chooseLivePath);
  if (path === 'simulator') return <SimulatorUnsupportedPlaceholder />;
  return path === 'liveKit' ? <LiveKitTab /> : <SeatedTab />;
}

/** While a live fills the screen, the bar at the lower edge makes room for it. */
function useImmersiveLiveTab() {
  const navigation = useNavigation<NavigationProp<MainTabRoutes, 'LiveTab'>>();
  // Whoever signs out during a live finds the phone's bars on the next page.
  useEffect(() => () => void nativeMethod('setLiveImmersiveMode')?.(false), []);
  return useCallback(
    (isWhole: boolean, liveSessionActive: boolean) => {
      navigation.setParams({ liveSessionActive, isWhole });
      nativeMethod('setLiveImmersiveMode')?.(liveSessionActive);
    },
    [navigation],
  );
}

function LiveKitTab() {
  const show = useImmersiveLiveTab();
  const follow = useCallback(
    (phase: Visit['phase']) => show(phase !== 'lobby', phase === 'connecting' || phase === 'live'),
    [show],
  );
  return <LiveScreen surface="tab" onPhase={follow} />;
}

const SeatedTab = () => <LiveStackContent onWhole={useImmersiveLiveTab()} />;

function SimulatorUnsupportedPlaceholder() {
  const t = useTexts();
  const navigation = useNavigation<NavigationProp<MainTabRoutes, 'LiveTab'>>();
  const leave = () =>
    navigation.navigate('ChatTab', { screen: 'ConversationList', params: undefined });
  return (
    <Page isRoot title={t('live.lobby.title')}>
      <EmptyState
        drawing="live"
        title={t('liveSimulator.unsupported')}
        action={{ label: t('liveSimulator.back'), onPress: leave }}
      />
    </Page>
  );
}
