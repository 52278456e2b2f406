import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Button } from '@/foundation/ui/Button';
import { Icon } from '@/foundation/ui/Icon';
import { useAppSafeAreaInsets } from '@/foundation/ui/page/safeArea';
import { SNUG_TEXT } from '@/foundation/ui/snugText';

interface EndedPageProps {
  title: string;
  /** The text below the title. */
  about: string;
  /** The numbers of the live, each with its name. */
  figures: readonly (readonly [value: string, label: string])[];
  children?: ReactNode;
  back: string;
  /** Another button is more important than the one that leads back. */
  hasBetter?: boolean;
  onClose(): void;
}

/** The page that the host sees after a live. */
export function EndedPage(props: EndedPageProps) {
  const { title, about, figures, children, back, hasBetter, onClose } = props;
  const { theme } = useAppTheme();
  const { v9 } = theme;
  const common = commonStylesFor(theme);
  const { top, bottom } = useAppSafeAreaInsets();
  return (
    <ScrollView
      style={common.page}
      contentContainerStyle={[
        common.body,
        { paddingTop: top + 44, paddingBottom: Math.max(bottom, 20) + 20 },
      ]}
    >
      <View style={styles.head}>
        <View style={[styles.badge, { backgroundColor: v9.incomeSoft }]}>
          <Icon name="checkmark" size={24} color={v9.income} />
        </View>
        <Text role="heading" style={[common.titleMd, styles.centred]}>
          {title}
        </Text>
        <Text numberOfLines={1} style={common.subText}>
          {about}
        </Text>
      </View>
      <View style={styles.figures}>
        {figures.map(([value, label]) => (
          <Figure key={label} value={value} label={label} />
        ))}
      </View>
      {children}
      <Button block kind={hasBetter ? 'tonal' : 'primary'} label={back} onPress={onClose} />
    </ScrollView>
  );
}

function Figure({ value, label }: { value: string; label: string }) {
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  return (
    <View style={[styles.figure, { backgroundColor: theme.v9.bgCard }]}>
      <Text {...SNUG_TEXT} style={common.titleMd}>
        {value}
      </Text>
      <Text {...SNUG_TEXT} style={common.subText}>
        {label}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  head: { alignItems: 'center', gap: 4, marginBottom: 8 },
  badge: {
    width: 56,
    height: 56,
    borderRadius: 28,
    marginBottom: 8,
    alignItems: 'center',
    justifyContent: 'center',
  },
  centred: { textAlign: 'center' },
  figures: { flexDirection: 'row', gap: 8 },
  figure: { flex: 1, alignItems: 'center', paddingVertical: 14, borderRadius: 16 },
});
