import { useState, type ReactNode } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { usePull } from '@/foundation/ui/lists/usePull';
import { ScreenHeader } from '@/foundation/ui/page/ScreenHeader';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { Tappable } from '@/foundation/ui/Tappable';

interface LivesPageProps {
  /** Above the tabs there is a way back. */
  onClose?(): void;
  onGoLive(): void;
  /** Reads the list again after a pull. */
  onRefresh(): Promise<unknown>;
  /** The end of the list comes near. */
  onEndReached?(): void;
  children: ReactNode;
}

/** The frame of the list of running lives, with the button to go live. */
export function LivesPage(props: LivesPageProps) {
  const { onClose, onGoLive, onRefresh, onEndReached, children } = props;
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const pull = usePull(onRefresh);
  const [isScrolled, setScrolled] = useState(false);
  return (
    <View style={common.page}>
      <ScreenHeader
        title={t('live.lobby.title')}
        onBack={onClose}
        backgroundColor={theme.v9.bgPage}
        bordered={isScrolled}
        right={
          <Tappable onPress={onGoLive} style={styles.goLive}>
            <Text {...SNUG_TEXT} style={common.headerAction}>
              {t('live.lobby.goLive')}
            </Text>
          </Tappable>
        }
      />
      <ScrollView
        contentContainerStyle={styles.content}
        onScroll={({ nativeEvent: { contentOffset, contentSize, layoutMeasurement: seen } }) => {
          setScrolled(contentOffset.y > 0);
          const below = contentSize.height - seen.height - contentOffset.y;
          if (below < seen.height / 2) onEndReached?.();
        }}
        scrollEventThrottle={32}
        refreshControl={pull}
      >
        {children}
      </ScrollView>
    </View>
  );
}

/** Of cards, two in a row. */
export const LivesGrid = ({ children }: { children: ReactNode }) => (
  <View style={styles.grid}>{children}</View>
);

const styles = StyleSheet.create({
  goLive: { minHeight: 44, paddingHorizontal: 8, justifyContent: 'center' },
  content: { flexGrow: 1, paddingHorizontal: 16, paddingBottom: 24 },
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: 12 },
});
