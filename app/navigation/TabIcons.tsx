import { StyleSheet, Text, View } from 'react-native';
import Svg, { Circle, G, Path } from 'react-native-svg';
import { useAppTheme } from '@/foundation/theme/theme';
import { fixedColors } from '@/foundation/theme/tokens';

interface TabIconProps {
  color: string;
  isFocused: boolean;
}

/** The style of all tab icons: lines of 1.8 with round ends; the open tab's icon is filled. */
function Sign({ color, children }: { color: string; children: React.ReactNode }) {
  return (
    <Svg width={24} height={24} viewBox="0 0 24 24" fill="none">
      <G stroke={color} strokeWidth={1.8} strokeLinecap="round" strokeLinejoin="round">
        {children}
      </G>
    </Svg>
  );
}

const useGround = () => useAppTheme().theme.v9.bgTabBar;

export function ChatTabIcon({ color, isFocused, badge }: TabIconProps & { badge: string }) {
  const { v9 } = useAppTheme().theme;
  const inside = isFocused ? v9.bgTabBar : color;
  return (
    <View>
      <Sign color={color}>
        <Path
          d="M12 4c-4.7 0-8.5 3.2-8.5 7.2 0 2.2 1.2 4.2 3 5.5L5.8 20l3.7-1.7c.8.1 1.6.2 2.5.2 4.7 0 8.5-3.3 8.5-7.3S16.7 4 12 4Z"
          fill={isFocused ? color : 'none'}
        />
        <Path d="M8.5 11.3h.01M12 11.3h.01M15.5 11.3h.01" stroke={inside} strokeWidth={2} />
      </Sign>
      <TabBadge text={badge} />
    </View>
  );
}

function TabBadge({ text }: { text: string }) {
  const { v9 } = useAppTheme().theme;
  if (text === '') return null;
  return (
    <View style={[styles.badge, { backgroundColor: v9.dangerSolid }]}>
      <Text allowFontScaling={false} style={styles.badgeText}>
        {text}
      </Text>
    </View>
  );
}

export function ContactsTabIcon({ color, isFocused, badge }: TabIconProps & { badge: string }) {
  const fill = isFocused ? color : 'none';
  return (
    <View>
      <Sign color={color}>
        <Circle cx={9.5} cy={8} r={3.7} fill={fill} />
        <Path
          d="M2.8 19.2c.6-3.3 3.3-5.2 6.7-5.2s6.1 1.9 6.7 5.2c-4.4 1.1-9 1.1-13.4 0Z"
          fill={fill}
        />
        <Path d="M16 4.8a3.7 3.7 0 0 1 0 6.6M18.3 14.6c1.6.9 2.7 2.4 3 4.4" />
      </Sign>
      <TabBadge text={badge} />
    </View>
  );
}

export function MomentsTabIcon({ color, isFocused, hasNews }: TabIconProps & { hasNews: boolean }) {
  const { colors, v9 } = useAppTheme().theme;
  const ground = useGround();
  return (
    <View>
      <Sign color={color}>
        <Circle cx={12} cy={12} r={8.5} fill={isFocused ? color : 'none'} />
        <Path
          d="m15.7 8.3-2.1 5.3-5.3 2.1 2.1-5.3 5.3-2.1Z"
          stroke={isFocused ? ground : color}
          fill={isFocused ? ground : 'none'}
        />
      </Sign>
      {hasNews && (
        <View
          style={[styles.dot, { backgroundColor: colors.textCritical, borderColor: v9.bgCard }]}
        />
      )}
    </View>
  );
}

export function LiveTabIcon({ color, isFocused }: TabIconProps) {
  const ground = useGround();
  return (
    <Sign color={color}>
      <Path
        d="M6 6.5h9a2.5 2.5 0 0 1 2.5 2.5v6a2.5 2.5 0 0 1-2.5 2.5H6A2.5 2.5 0 0 1 3.5 15V9A2.5 2.5 0 0 1 6 6.5Z"
        fill={isFocused ? color : 'none'}
      />
      <Path d="m17.5 10.7 3.5-2v6.6l-3.5-2" fill={isFocused ? color : 'none'} />
      <Path
        d="M9 10v4l3.3-2L9 10Z"
        stroke={isFocused ? ground : color}
        fill={isFocused ? ground : 'none'}
      />
    </Sign>
  );
}

export function ProfileTabIcon({ color, isFocused }: TabIconProps) {
  const fill = isFocused ? color : 'none';
  return (
    <Sign color={color}>
      <Circle cx={12} cy={8} r={4.2} fill={fill} />
      <Path
        d="M4.2 19.6c.7-3.7 3.8-5.6 7.8-5.6s7.1 1.9 7.8 5.6c-5 1.2-10.6 1.2-15.6 0Z"
        fill={fill}
      />
    </Sign>
  );
}

const styles = StyleSheet.create({
  badge: {
    position: 'absolute',
    top: -2,
    left: 18,
    minWidth: 16,
    height: 16,
    borderRadius: 8,
    paddingHorizontal: 4,
    alignItems: 'center',
    justifyContent: 'center',
  },
  badgeText: { color: fixedColors.white, fontSize: 10, lineHeight: 12, fontWeight: '600' },
  dot: {
    position: 'absolute',
    top: -1,
    right: -3,
    width: 8,
    height: 8,
    borderRadius: 4,
    borderWidth: 1.5,
  },
});
