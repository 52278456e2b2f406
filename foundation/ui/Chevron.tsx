import { StyleSheet } from 'react-native';
import { useAppTheme } from '@/foundation/theme/theme';
import { Icon } from './Icon';

/** The arrow of a row that leads to a page, or opens and closes. It ends where the values of other rows end. */
export function Chevron({ to = 'forward' }: { to?: 'forward' | 'up' | 'down' }) {
  const { v9 } = useAppTheme().theme;
  return <Icon name={`chevron-${to}`} size={16} color={v9.textSub} style={styles.arrow} />;
}

// The arrow is narrower than its box.
const styles = StyleSheet.create({ arrow: { marginHorizontal: -4 } });
