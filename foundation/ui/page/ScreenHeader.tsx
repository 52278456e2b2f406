import type { ReactNode } from 'react';
import { StyleSheet, Text, View, type StyleProp, type ViewStyle } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { usePageTitle } from '@/foundation/navigation/usePageTitle';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { Icon } from '@/foundation/ui/Icon';
import { HeaderEnd } from './HeaderEnd';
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
  usePageTitle(title);
  const insets = useAppSafeAreaInsets();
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
        <HeaderEnd>
          {onBack && (
            <Tappable aria-label={t('common.back')} onPress={onBack} style={styles.back}>
              <Icon name="chevron-back" size={24} color={colors.textPrimary} />
            </Tappable>
          )}
        </HeaderEnd>
        {title !== '' && (
          <Text role="heading" {...SNUG_TEXT} style={[styles.title, { color: colors.textPrimary }]}>
            {title}
          </Text>
        )}
        <HeaderEnd isRight>{right}</HeaderEnd>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  // The line has its place, so that nothing moves when it comes.
  header: { borderBottomWidth: StyleSheet.hairlineWidth, borderBottomColor: 'transparent' },
  row: {
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 8,
  },
  back: { width: 40, height: 44, alignItems: 'center', justifyContent: 'center' },
  title: { flexShrink: 1, ...typography.subheading, fontWeight: '600', textAlign: 'center' },
});
