import { useNavigation, type NavigationProp } from '@react-navigation/native';
import { useCallback, useState } from 'react';
import { isLiveKitLiveEnabled } from '@/foundation/config/appConfig';
import { useTexts, type PlainTextKey } from '@/foundation/i18n/texts';
import type { MainTabRoutes } from '@/foundation/navigation/routes';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { Page } from '@/foundation/ui/page/Page';
import { isSimulator } from '@/platform/device/simulator';
import { nativeMethod } from '@/platform/config/nativeMethods';
import { LiveScreen } from './LiveKitLiveScreen';
import type { Visit } from './visit/liveVisit';

/** What the tab can run. */
const choose = () => (isSimulator ? 'simulator' : isLiveKitLiveEnabled() ? 'liveKit' : 'none');

/** The tab "Live". What it runs is chosen when it opens, and stays. */
export function LiveStack() {
  const [path] = useState(choose);
  if (path === 'liveKit') return <LiveKitTab />;
  return (
    <Notice text={path === 'simulator' ? 'liveSimulator.unsupported' : 'live.tab.unavailable'} />
  );
}

/** While a live fills the screen, the bar at the lower edge makes room for it. */
function LiveKitTab() {
  const navigation = useNavigation<NavigationProp<MainTabRoutes, 'LiveTab'>>();
  const follow = useCallback(
    (phase: Visit['phase']) => {
      const liveSessionActive = phase === 'connecting' || phase === 'live';
      navigation.setOptions({
        tabBarStyle: phase === 'lobby' ? undefined : { display: 'none' },
      } as object);
      navigation.setParams({ liveSessionActive });
      nativeMethod('setLiveImmersiveMode')?.(liveSessionActive);
    },
    [navigation],
  );
  return <LiveScreen surface="tab" onPhase={follow} />;
}

function Notice({ text }: { text: PlainTextKey }) {
  const t = useTexts();
  const navigation = useNavigation<NavigationProp<MainTabRoutes, 'LiveTab'>>();
  const leave = () =>
    navigation.navigate('ChatTab', { screen: 'ConversationList', params: undefined });
  return (
    <Page isRoot title={t('live.lobby.title')}>
      <EmptyState
        drawing="live"
        title={t(text)}
        action={{ label: t('liveSimulator.back'), onPress: leave }}
      />
    </Page>
  );
}
