import { createBottomTabNavigator } from '@react-navigation/bottom-tabs';
import { getFocusedRouteNameFromRoute, useIsFocused } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { useQuery } from '@tanstack/react-query';
import type { ReactElement } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { useEngineData } from '@/foundation/chat/useEngineData';
import { dismissConversationSwipeActions } from '@/chat/list/swipeRows';
import { discoverUnreadQuery } from '@/discover/discoverUnreadCount';
import { useTexts } from '@/foundation/i18n/texts';
import {
  routesOf,
  type ChatTabRoutes,
  type ContactsRoutes,
  type MainTabRoutes,
  type ProfileRoutes,
} from '@/foundation/navigation/routes';
import { useAuth } from '@/foundation/session/AuthProvider';
import { useAppTheme } from '@/foundation/theme/theme';
import { useAppSafeAreaInsets } from '@/foundation/ui/page/safeArea';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { tabScreens } from '@/app/rooms';
import { typography } from '@/foundation/theme/tokens';
import { screenOf } from './screens';
import { Shown } from '@/platform/device/Shown';
import { StoreName } from '@/platform/im/constants';
import {
  ChatTabIcon,
  ContactsTabIcon,
  LiveTabIcon,
  MomentsTabIcon,
  ProfileTabIcon,
} from './TabIcons';

import { badgeText, useUnreadTotal } from './useUnreadTotal';

const Tab = createBottomTabNavigator<MainTabRoutes>();
const ChatStack = createNativeStackNavigator<ChatTabRoutes>();
const ContactsStack = createNativeStackNavigator<ContactsRoutes>();
const ProfileStack = createNativeStackNavigator<ProfileRoutes>();

function useStackOptions(background: 'bgCanvas' | 'bgSubtlePrimary') {
  const { colors } = useAppTheme().theme;
  return { headerShown: false, contentStyle: { backgroundColor: colors[background] } };
}

function ChatTabStack() {
  return (
    <ChatStack.Navigator
      initialRouteName="ConversationList"
      screenOptions={useStackOptions('bgSubtlePrimary')}
    >
      {routesOf('chatTab').map((name) => (
        <ChatStack.Screen key={name} name={name} component={screenOf(name)} />
      ))}
    </ChatStack.Navigator>
  );
}

function ContactsTabStack() {
  return (
    <ContactsStack.Navigator
      initialRouteName="ContactsHome"
      screenOptions={useStackOptions('bgCanvas')}
    >
      {routesOf('contacts').map((name) => (
        <ContactsStack.Screen key={name} name={name} component={screenOf(name)} />
      ))}
    </ContactsStack.Navigator>
  );
}

function ProfileTabStack() {
  return (
    <ProfileStack.Navigator
      initialRouteName="ProfileHome"
      screenOptions={useStackOptions('bgSubtlePrimary')}
    >
      {routesOf('profile').map((name) => (
        <ProfileStack.Screen key={name} name={name} component={screenOf(name)} />
      ))}
    </ProfileStack.Navigator>
  );
}

interface TabLabelProps {
  isFocused: boolean;
  color: string;
  children: string;
}

function TabBarLabelText({ isFocused, color, children }: TabLabelProps) {
  return (
    <View style={styles.label}>
      <Text
        {...SNUG_TEXT}
        style={{
          color,
          ...typography.caption,
          lineHeight: 14,
          fontWeight: isFocused ? '600' : '400',
        }}
      >
        {children}
      </Text>
      <View style={[styles.mark, { backgroundColor: isFocused ? color : 'transparent' }]} />
    </View>
  );
}

const labelled = (text: string, badge = '') => ({
  tabBarAccessibilityLabel: badge ? `${text}, ${badge}` : text,
  tabBarLabel: ({ focused, color }: { focused: boolean; color: string }) => (
    <TabBarLabelText isFocused={focused} color={color}>
      {text}
    </TabBarLabelText>
  ),
});

function TabPage({ children }: { children: ReactElement }) {
  return <Shown isShown={useIsFocused()}>{children}</Shown>;
}
const layOut = ({ children }: { children: ReactElement }) => <TabPage>{children}</TabPage>;

/** The main tabs. They stay mounted while another one is shown. */
export function MainTabs() {
  const t = useTexts();
  const { auth } = useAuth();
  const { v9 } = useAppTheme().theme;
  const { bottom } = useAppSafeAreaInsets();
  const badge = badgeText(useUnreadTotal(auth?.im.userId));
  const requests = useEngineData(StoreName.FRIEND, 'friendApplicationUnreadCount');
  const { data: news = 0 } = useQuery({
    ...discoverUnreadQuery,
    enabled: !!tabScreens.DiscoverTab && !!auth?.accessToken,
  });
  const hasNews = news > 0;
  const bar = {
    height: 60 + bottom,
    paddingBottom: bottom,
    borderTopWidth: 1,
    borderTopColor: v9.divider,
    backgroundColor: v9.bgTabBar,
    elevation: 0,
  };
  return (
    <Tab.Navigator
      initialRouteName="ChatTab"
      screenLayout={layOut}
      safeAreaInsets={{ top: 0, right: 0, bottom: 0, left: 0 }}
      screenOptions={{
        headerShown: false,
        lazy: true,
        tabBarActiveTintColor: v9.brandDeep,
        tabBarInactiveTintColor: v9.textSub,
        tabBarStyle: bar,
        tabBarIconStyle: styles.icon,
        // On tablets the label would stand beside the icon, and the badge would cover it.
        tabBarLabelPosition: 'below-icon',
        // Without `href`: in a browser it would reload the whole app.
        tabBarButton: ({ ref: _ref, href: _href, style, ...props }) => (
          <Pressable {...props} android_ripple={null} style={[style, styles.tab]} />
        ),
      }}
    >
      <Tab.Screen
        name="ChatTab"
        component={ChatTabStack}
        listeners={{ tabPress: dismissConversationSwipeActions }}
        options={{
          ...labelled(t('tabs.chat'), badge),
          tabBarIcon: ({ color, focused }) => (
            <ChatTabIcon color={color} isFocused={focused} badge={badge} />
          ),
        }}
      />
      <Tab.Screen
        name="ContactsTab"
        component={ContactsTabStack}
        options={{
          ...labelled(t('tabs.contacts'), badgeText(requests)),
          tabBarIcon: ({ color, focused }) => (
            <ContactsTabIcon color={color} isFocused={focused} badge={badgeText(requests)} />
          ),
        }}
      />
      {tabScreens.DiscoverTab && (
        <Tab.Screen
          name="DiscoverTab"
          component={tabScreens.DiscoverTab}
          options={{
            ...labelled(t('tabs.discover')),
            tabBarHideOnKeyboard: true,
            tabBarIcon: ({ color, focused }) => (
              <MomentsTabIcon color={color} isFocused={focused} hasNews={hasNews} />
            ),
          }}
        />
      )}
      {tabScreens.LiveTab && (
        <Tab.Screen
          name="LiveTab"
          component={tabScreens.LiveTab}
          options={({ route }) => ({
            ...labelled(t('tabs.live')),
            tabBarStyle: route.params?.isWhole ? styles.hidden : bar,
            tabBarHideOnKeyboard: true,
            // Marks the tab while a live goes on in it.
            tabBarItemStyle: route.params?.liveSessionActive && { backgroundColor: v9.brandSoft },
            tabBarIcon: ({ color, focused }) => <LiveTabIcon color={color} isFocused={focused} />,
          })}
        />
      )}
      <Tab.Screen
        name="ProfileTab"
        component={ProfileTabStack}
        options={({ route }) => {
          const isHome = (getFocusedRouteNameFromRoute(route) ?? 'ProfileHome') === 'ProfileHome';
          return {
            ...labelled(t('tabs.profile')),
            tabBarStyle: isHome ? bar : styles.hidden,
            tabBarIcon: ({ color, focused }) => (
              <ProfileTabIcon color={color} isFocused={focused} />
            ),
          };
        }}
      />
    </Tab.Navigator>
  );
}

const styles = StyleSheet.create({
  // Fills its part of the bar.
  tab: { flex: 1, justifyContent: 'center', padding: 0 },
  icon: { width: 32, height: 28 },
  label: { alignItems: 'center', gap: 3 },
  mark: { width: 4, height: 4, borderRadius: 2 },
  hidden: { display: 'none' },
});
