import { useState } from 'react';
import { useAppTheme } from '@/foundation/theme/theme';
import { attempt } from '@/foundation/ui/attempt';
import { PullControl } from '@/platform/device/PullControl';

/**
 * The `refreshControl` of a list or a scroll view that reads again when it is pulled downwards. `read`
 * has to fail where nothing came, so that it is said.
 */
export function usePull(read: (() => Promise<unknown>) | undefined) {
  const { v9 } = useAppTheme().theme;
  const [refreshing, setRefreshing] = useState(false);
  if (!read) return undefined;
  const onRefresh = () => {
    setRefreshing(true);
    void attempt(read, 'assets.loadFailed').then(() => setRefreshing(false));
  };
  return (
    <PullControl
      refreshing={refreshing}
      onRefresh={onRefresh}
      colors={[v9.brandDeep]}
      progressBackgroundColor={v9.brandSoft}
    />
  );
}
