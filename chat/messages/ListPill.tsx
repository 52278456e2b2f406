import { ActivityIndicator, StyleSheet, Text } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { Icon } from '@/foundation/ui/Icon';
import { Tappable } from '@/foundation/ui/Tappable';

interface ListPillProps {
  place: 'top' | 'bottom';
  label: string;
  /** New messages on the way there. */
  count: number;
  isBusy?: boolean;
  onPress(): void;
}

/** Floats over the messages and leads to others. */
export function ListPill({ place, label, count, isBusy, onPress }: ListPillProps) {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  return (
    <Tappable
      aria-label={label + (count > 0 ? `, ${t('messageList.newBelow', { count })}` : '')}
      aria-busy={isBusy}
      disabled={isBusy}
      onPress={onPress}
      style={[styles.pill, { [place]: 12, backgroundColor: v9.bgCard, borderColor: v9.divider }]}
    >
      {count > 0 && (
        <Text style={[styles.count, { color: v9.brandDeep }]}>
          {t('messageList.newBelow', { count: count > 99 ? '99+' : count })}
        </Text>
      )}
      {isBusy ? (
        <ActivityIndicator size="small" color={v9.brandDeep} />
      ) : (
        <Icon
          name={place === 'top' ? 'chevron-up' : 'chevron-down'}
          size={20}
          color={v9.brandDeep}
        />
      )}
    </Tappable>
  );
}

const styles = StyleSheet.create({
  pill: {
    position: 'absolute',
    right: 12,
    minWidth: 44,
    height: 44,
    paddingHorizontal: 12,
    borderRadius: 22,
    borderWidth: StyleSheet.hairlineWidth,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 4,
    boxShadow: '0 2px 10px rgba(0,0,0,0.12)',
  },
  count: { fontSize: 14, lineHeight: 19, fontWeight: '600' },
});
