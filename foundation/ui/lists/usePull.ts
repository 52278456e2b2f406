import { useState } from 'react';
import { errorText } from '@/foundation/errors/errorText';
import { showToast } from '@/foundation/ui/toasts/toasts';

/** For a list that reads again when it is pulled downwards, and says when that fails. */
export function usePull(read: (() => Promise<unknown>) | undefined) {
  const [refreshing, setRefreshing] = useState(false);
  if (!read) return undefined;
  const tell = (error: unknown) =>
    showToast({ type: 'error', text1: errorText(error, 'assets.loadFailed') });
  const onRefresh = () => {
    setRefreshing(true);
    void read()
      .catch(tell)
      .then(() => setRefreshing(false));
  };
  return { refreshing, onRefresh };
}
