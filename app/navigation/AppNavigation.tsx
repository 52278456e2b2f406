import { DarkTheme, DefaultTheme, NavigationContainer, type Theme } from '@react-navigation/native';
import {
  createNativeStackNavigator,
  type NativeStackNavigationOptions,
} from '@react-navigation/native-stack';
import { useEffect, useMemo } from 'react';
import { LoginScreen } from '@/app/login/LoginScreen';
import { MainScreen } from '@/app/MainScreen';
import { SplashScreen } from '@/app/startup/SplashScreen';
import { navigationRef } from '@/foundation/navigation/navigationRef';
import type { ChatOverlayRoutes, RootStackParamList } from '@/foundation/navigation/routes.types';
import { useAppTheme } from '@/foundation/theme/theme';
import { onBackButton } from '@/platform/device/backButton';
import { CHAT_FOLLOW_ON_ROUTES } from './chatRoutes';
import { screenOf } from './screens';

const Root = createNativeStackNavigator<RootStackParamList>();
const Chat = createNativeStackNavigator<ChatOverlayRoutes>();

function ChatOverlayStack() {
  const { colors } = useAppTheme().theme;
  return (
    <Chat.Navigator
      screenOptions={{ headerShown: false, contentStyle: { backgroundColor: colors.bgCanvas } }}
    >
      <Chat.Screen name="Chat" component={screenOf('Chat')} />
      {CHAT_FOLLOW_ON_ROUTES.map((name) => (
        <Chat.Screen key={name} name={name} component={screenOf(name)} />
      ))}
    </Chat.Navigator>
  );
}

const fromRight: NativeStackNavigationOptions = { animation: 'slide_from_right' };
const fromBelow: NativeStackNavigationOptions = { animation: 'slide_from_bottom' };

/** The pages above the tabs, in the order of the system, with how they come in. */
const PAGES: [keyof RootStackParamList, NativeStackNavigationOptions?][] = [
  ['ContactListDetail', fromRight],
  ['ScanQR'],
  ['AiAssistant', fromRight],
  ['AiAssistantHistory', fromRight],
  ['HelpFeedback'],
  ['LegalWebView'],
  ['NotificationCenter'],
  ['PenaltyNotice'],
  ['AppealSubmit'],
  ['AppealResult'],
  ['AccountAppeal'],
  ['ViolationRecords'],
  ['CustomerService'],
  ['ReportRestricted'],
  ['DiscoverProfile', fromRight],
  ['PostDetail', fromRight],
  ['ComposePost', fromBelow],
  ['DiscoverFollowList', fromRight],
  ['LiveKitLive', { ...fromBelow, presentation: 'fullScreenModal' }],
  ['ReplayPlayback', fromRight],
  ['ReplayManage', fromRight],
  ...(__DEV__ ? ([['Gallery']] satisfies [keyof RootStackParamList][]) : []),
];

function useNavigationTheme(): Theme {
  const { theme, resolvedScheme } = useAppTheme();
  return useMemo(() => {
    const { colors } = theme;
    const isDark = resolvedScheme === 'dark';
    return {
      ...(isDark ? DarkTheme : DefaultTheme),
      dark: isDark,
      colors: {
        primary: colors.bgActionPrimary,
        background: colors.bgCanvas,
        card: colors.bgCanvas,
        text: colors.textPrimary,
        border: colors.borderInteractive,
        notification: colors.textCritical,
      },
    };
  }, [theme, resolvedScheme]);
}

function goBack(): boolean {
  if (!navigationRef.isReady() || !navigationRef.canGoBack()) return false;
  navigationRef.goBack();
  return true;
}

export function AppNavigation() {
  const { colors } = useAppTheme().theme;
  useEffect(() => onBackButton(goBack), []);
  return (
    <NavigationContainer
      ref={navigationRef}
      theme={useNavigationTheme()}
      documentTitle={{ formatter: () => 'Vorna' }}
    >
      <Root.Navigator
        initialRouteName="Splash"
        screenOptions={{
          headerShown: false,
          orientation: 'portrait',
          contentStyle: { backgroundColor: colors.bgCanvas },
        }}
      >
        <Root.Screen name="Splash" component={SplashScreen} options={{ animation: 'none' }} />
        <Root.Screen name="Login" component={LoginScreen} options={{ animation: 'none' }} />
        <Root.Screen name="Main" component={MainScreen} options={{ animation: 'none' }} />
        <Root.Screen name="ChatOverlay" component={ChatOverlayStack} options={fromRight} />
        {PAGES.map(([name, options]) => (
          <Root.Screen key={name} name={name} component={screenOf(name)} options={options} />
        ))}
      </Root.Navigator>
    </NavigationContainer>
  );
}
