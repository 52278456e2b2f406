import { useEffect } from 'react';
import { discoverUnreadCount, refreshDiscoverUnreadCount } from '@/discover/unreadCount';
import { useStore } from '@/foundation/flow/store';
import { onForeground } from '@/platform/device/appState';

/** Whether Discover has something new for the user; asked again whenever the app comes back. */
export function useDiscoverNews(accessToken: string | undefined): boolean {
  useEffect(() => {
    const refresh = () => void refreshDiscoverUnreadCount(accessToken);
    refresh();
    return accessToken ? onForeground(refresh) : undefined;
  }, [accessToken]);
  return useStore(discoverUnreadCount) > 0;
}
