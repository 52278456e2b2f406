/*
 * Builds the outermost tree of the app: error boundary, providers, navigation and the hosts that
 * draw over it. Loading the module already starts the work that needs no component, then `Root`
 * adds its own effects after the first render. The splash state and the theme meet in the status
 * bar, which has to be readable over both.
 */
import { StatusBar } from 'expo-status-bar';
import { QueryClientProvider } from '@tanstack/react-query';
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { initialWindowMetrics, SafeAreaProvider } from 'react-native-safe-area-context';
import { LiveKitCallHost } from '@/calls/screen/LiveKitCallHost';
import { RoomForCallBanner } from '@/calls/screen/RoomForCallBanner';
import { endPushOnceOnline } from '@/chat/session/pushRegistration';
import { ChatFilePreviewModal } from '@/chat/files/ChatFilePreviewModal';
import { ChatFileDownloadOverlay } from '@/chat/files/ChatFileDownloadOverlay';
import { MediaPreviewHost } from '@/chat/media/MediaPreviewHost';
import { ensureDeviceFingerprint } from '@/foundation/api/fingerprint';
import { useStore } from '@/foundation/flow/store';
import { startChatKitTexts } from '@/app/startup/startChatKitTexts';
import { appLocaleReady } from '@/foundation/i18n/language';
import { queryClient } from '@/foundation/query/queryClient';
import { AuthProvider } from '@/foundation/session/AuthProvider';
import { ThemeProvider } from '@/foundation/theme/ThemeProvider';
import { useAppTheme } from '@/foundation/theme/theme';
import { ThemedAlertProvider } from '@/foundation/ui/alerts/alerts';
import { ToastHost } from '@/foundation/ui/toasts/toasts';
import { tellAppRendered } from '@/platform/config/nativeMethods';
import { KeyboardProvider } from '@/platform/device/KeyboardProvider';
import { ConnectWalletSheet } from '@/wallet/screens/adding/ConnectWalletSheet';
import { ErrorBoundary } from './ErrorBoundary';
import { followAppLinks } from './links/appLinks';
import { AppNavigation } from './navigation/AppNavigation';
import { openRooms } from './rooms';
import { SessionLifecycleGuard } from './session/SessionLifecycleGuard';
import { SplashCover } from './startup/SplashCover';
import { splashCover } from './startup/splashCoverState';

// These three calls run once, when the module is first loaded, and so before `Root` renders. The
// two marked `void` aren't waited for: rendering goes on while they are under way.
openRooms();
void ensureDeviceFingerprint();
void appLocaleReady();

/**
 * Stands beneath `ThemeProvider` because it reads the resolved scheme. Light icons are used while
 * the splash cover is up, whatever the theme; after that a light theme gets dark icons.
 */
function ThemedStatusBar() {
  const isCovered = useStore(splashCover);
  const { resolvedScheme } = useAppTheme();
  return <StatusBar style={isCovered || resolvedScheme === 'dark' ? 'light' : 'dark'} />;
}

/**
 * The error boundary is outermost, so a provider that throws while rendering is caught too. Within
 * the inner view, later siblings are drawn over earlier ones: the call host comes after the
 * navigation, and the splash cover after both.
 */
export function Root() {
  // The empty dependency lists tie these effects to the mounting of `Root`. The arrow functions
  // pass on what the calls return, which React takes as the cleanup if it is a function.
  useEffect(() => startChatKitTexts(), []);
  useEffect(() => tellAppRendered(), []);
  useEffect(() => followAppLinks(), []);
  useEffect(() => endPushOnceOnline(), []);
  return (
    <ErrorBoundary>
      <GestureHandlerRootView style={styles.fill}>
        <SafeAreaProvider initialMetrics={initialWindowMetrics}>
          <KeyboardProvider>
            <ThemeProvider>
              <ThemedAlertProvider>
                <ThemedStatusBar />
                <QueryClientProvider client={queryClient}>
                  <AuthProvider>
                    <SessionLifecycleGuard />
                    <View style={styles.fill}>
                      <RoomForCallBanner>
                        <AppNavigation />
                      </RoomForCallBanner>
                      <LiveKitCallHost />
                      <SplashCover />
                    </View>
                    <ChatFilePreviewModal />
                    <MediaPreviewHost />
                    <ChatFileDownloadOverlay />
                    <ConnectWalletSheet />
                    <ToastHost />
                  </AuthProvider>
                </QueryClientProvider>
              </ThemedAlertProvider>
            </ThemeProvider>
          </KeyboardProvider>
        </SafeAreaProvider>
      </GestureHandlerRootView>
    </ErrorBoundary>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
