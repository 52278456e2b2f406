import { useState, type ReactNode } from 'react';
import { StyleSheet, Text, View, type StyleProp, type ViewStyle } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { Icon } from '@/foundation/ui/Icon';
import { useAppSafeAreaInsets } from './safeArea';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { Tappable } from '@/foundation/ui/Tappable';

interface ScreenHeaderProps {
  title: string;
  /** Shows the back button. */
  onBack?: () => void;
  right?: ReactNode;
  backgroundColor?: string | null;
  bordered?: boolean;
  style?: StyleProp<ViewStyle>;
}

export function ScreenHeader(props: ScreenHeaderProps) {
  const { title, onBack, right, backgroundColor, bordered = true, style } = props;
  const t = useTexts();
  const { colors } = useAppTheme().theme;
  const insets = useAppSafeAreaInsets();
  // The title stands in the middle: what one end takes is missing at both.
  const [endWidth, setEndWidth] = useState(0);
  const beside = { paddingHorizontal: Math.max(endWidth, END_WIDTH) + 12 };
  return (
    <View
      style={[
        styles.header,
        { paddingTop: insets.top, backgroundColor: backgroundColor ?? colors.bgCanvas },
        bordered && { borderBottomColor: colors.borderInteractive },
        style,
      ]}
    >
      <View style={styles.row}>
        {onBack ? (
          <Tappable
            aria-label={t('common.back')}
            onPress={onBack}
            style={[styles.end, styles.back]}
          >
            <Icon name="chevron-back" size={24} color={colors.textPrimary} />
          </Tappable>
        ) : (
          <View style={styles.end} />
        )}
        <View onLayout={({ nativeEvent }) => setEndWidth(nativeEvent.layout.width)}>
          {right ?? <View style={styles.end} />}
        </View>
        {title !== '' && (
          <View pointerEvents="none" style={[styles.titleLayer, beside]}>
            <Text
              role="heading"
              {...SNUG_TEXT}
              style={[styles.title, { color: colors.textPrimary }]}
            >
              {title}
            </Text>
          </View>
        )}
      </View>
    </View>
  );
}

const END_WIDTH = 40;

const styles = StyleSheet.create({
  // The line has its place, so that nothing moves when it comes.
  header: { borderBottomWidth: StyleSheet.hairlineWidth, borderBottomColor: 'transparent' },
  row: {
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: 8,
  },
  end: { width: END_WIDTH },
  back: { height: 44, alignItems: 'center', justifyContent: 'center' },
  // Over the whole row, so that the title stays in the middle whatever the ends hold.
  titleLayer: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
  title: { maxWidth: '100%', ...typography.subheading, fontWeight: '600', textAlign: 'center' },
});
