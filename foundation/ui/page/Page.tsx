import { useNavigation } from '@react-navigation/native';
import { useState, type ReactNode, type RefObject } from 'react';
import { ScrollView, View } from 'react-native';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { usePull } from '@/foundation/ui/lists/usePull';
import { KeyboardAvoider } from '@/platform/device/KeyboardAvoider';
import { useAppSafeAreaInsets } from './safeArea';
import { ScreenHeader } from './ScreenHeader';

interface PageProps {
  title: string;
  /** The first page of a tab: nothing lies behind it. */
  isRoot?: boolean;
  /** For a page outside of the navigation; the others go back to where they were opened. */
  onBack?: () => void;
  right?: ReactNode;
  /** Stays at the lower edge, such as the button that saves. */
  footer?: ReactNode;
  /** Reads the page again after a pull downwards. */
  onRefresh?(): Promise<unknown>;
  /** For a page that scrolls to one of its cards. */
  scroll?: RefObject<ScrollView | null>;
  children: ReactNode;
}

/** A title with the way back, and cards that scroll below it. */
export function Page(props: PageProps) {
  const { title, isRoot, onBack, right, footer, onRefresh, scroll, children } = props;
  const pull = usePull(onRefresh);
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const navigation = useNavigation();
  const { bottom } = useAppSafeAreaInsets();
  const [isScrolled, setScrolled] = useState(false);
  // The tab bar has the system's bar below it already.
  const end = isRoot || footer ? 24 : bottom + 24;
  const content = (
    <>
      <ScrollView
        ref={scroll}
        refreshControl={pull}
        contentContainerStyle={[common.body, { paddingBottom: end }]}
        keyboardShouldPersistTaps="handled"
        onScroll={({ nativeEvent }) => setScrolled(nativeEvent.contentOffset.y > 0)}
        scrollEventThrottle={32}
        showsVerticalScrollIndicator={false}
      >
        {children}
      </ScrollView>
      {footer ? (
        <View style={{ paddingHorizontal: 16, paddingTop: 12, paddingBottom: bottom + 12 }}>
          {footer}
        </View>
      ) : null}
    </>
  );
  return (
    <View style={common.page}>
      <ScreenHeader
        title={title}
        onBack={isRoot ? undefined : (onBack ?? (() => navigation.goBack()))}
        right={right}
        backgroundColor={theme.v9.bgPage}
        bordered={isScrolled}
      />
      {footer ? <KeyboardAvoider spare={bottom}>{content}</KeyboardAvoider> : content}
    </View>
  );
}
