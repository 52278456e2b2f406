import { DarkTheme, DefaultTheme, NavigationContainer, type Theme } from '@react-navigation/native';
import {
  createNativeStackNavigator,
  type NativeStackNavigationOptions,
} from '@react-navigation/native-stack';
import { useEffect, useMemo } from 'react';
import { Platform } from 'react-native';
import { LoginScreen } from '@/app/login/LoginScreen';
import { MainWithUserProfile } from '@/app/MainWithUserProfile';
import { SplashScreen } from '@/app/startup/SplashScreen';
import { hasDeveloperPages } from '@/foundation/config/appConfig';
import { navigationRef } from '@/foundation/navigation/navigationRef';
import {
  routes,
  routesOf,
  type ChatOverlayRoutes,
  type RootStackParamList,
} from '@/foundation/navigation/routes';
import { useAppTheme } from '@/foundation/theme/theme';
import { onBackButton } from '@/platform/device/backButton';
import { screenOf } from './screens';

const Root = createNativeStackNavigator<RootStackParamList>();
const Chat = createNativeStackNavigator<ChatOverlayRoutes>();

function ChatOverlayStack() {
  const { colors } = useAppTheme().theme;
  return (
    <Chat.Navigator
      initialRouteName="Chat"
      screenOptions={{ headerShown: false, contentStyle: { backgroundColor: colors.bgCanvas } }}
    >
      {routesOf('chat').map((name) => (
        <Chat.Screen key={name} name={name} component={screenOf(name)} />
      ))}
    </Chat.Navigator>
  );
}

const COMES: Record<'fromRight' | 'fromBelow', NativeStackNavigationOptions> = {
  fromRight: { animation: 'slide_from_right' },
  fromBelow: { animation: 'slide_from_bottom' },
};

/** Chats open without an animation: Android's own would take 400 ms. */
const IN_TWO_FRAMES: NativeStackNavigationOptions = Platform.select({
  android: { animation: 'none' },
  default: { animation: 'slide_from_right', animationDuration: 30 },
});

/** The first pages, which open without an animation, and the pages above the tabs. */
const START = ['Splash', 'Login'];
const PAGES = routesOf('root').filter((name) => !START.includes(name));

function optionsOf(name: (typeof PAGES)[number]): NativeStackNavigationOptions | undefined {
  const route = routes[name];
  if (!('comes' in route)) return undefined;
  return { ...COMES[route.comes], ...('isFull' in route && { presentation: 'fullScreenModal' }) };
}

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

// Lets the developer's console and the screenshot tour open any page.
if (hasDeveloperPages()) Object.assign(globalThis, { navigationRef, routes });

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
      documentTitle={{ formatter: (page) => (page?.title ? `${page.title} · Vorna` : 'Vorna') }}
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
        <Root.Screen name="Main" component={MainWithUserProfile} options={{ animation: 'none' }} />
        <Root.Screen name="ChatOverlay" component={ChatOverlayStack} options={IN_TWO_FRAMES} />
        {PAGES.map((name) => (
          <Root.Screen
            key={name}
            name={name}
            component={screenOf(name)}
            options={optionsOf(name)}
          />
        ))}
      </Root.Navigator>
    </NavigationContainer>
  );
}
