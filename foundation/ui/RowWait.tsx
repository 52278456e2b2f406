import { useEffect, useState, type ReactNode } from 'react';
import { ActivityIndicator, StyleSheet } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';

/** Quicker changes show no spinner. */
const PAUSE_MS = 300;

/** A spinner for a row whose change is being saved, in place of the row's arrow if it has one. */
export function RowWait({ children }: { children?: ReactNode }) {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const [isLong, setLong] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setLong(true), PAUSE_MS);
    return () => clearTimeout(timer);
  }, []);
  if (!isLong) return children;
  const place = children ? styles.asArrow : undefined;
  return (
    <ActivityIndicator
      size="small"
      color={v9.brandDeep}
      aria-label={t('loading.text')}
      aria-busy
      style={place}
    />
  );
}

// As wide as the arrow, so that the value beside it stands still.
const styles = StyleSheet.create({ asArrow: { marginHorizontal: -6 } });
