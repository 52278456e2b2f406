import { StyleSheet } from 'react-native';
import { typography } from '@/foundation/theme/tokens';

export const ROW_HEIGHT = 74;

/** The styles that all rows of the list share. */
export const rowStyles = StyleSheet.create({
  row: {
    height: ROW_HEIGHT,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingLeft: 14,
  },
  texts: {
    flex: 1,
    height: '100%',
    justifyContent: 'center',
    gap: 4,
    paddingRight: 14,
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
  line: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  name: { flexShrink: 1, ...typography.large, fontWeight: '600', textAlign: 'left' },
  time: { marginLeft: 'auto', flexShrink: 0, ...typography.caption },
  tag: {
    flexShrink: 0,
    ...typography.tiny,
    lineHeight: 16,
    fontWeight: '600',
    paddingHorizontal: 5,
    borderRadius: 4,
    overflow: 'hidden',
  },
  about: { flex: 1, ...typography.base, textAlign: 'left' },
});
