import { useFocusEffect } from '@react-navigation/native';
import { useCallback } from 'react';
import { refreshTaskCenter } from '@/foundation/api/taskCenter/taskCalls';

/** Whoever comes back to a page sees what they have done meanwhile. */
export function useTaskCenterRefreshOnFocus(): void {
  useFocusEffect(useCallback(() => void refreshTaskCenter(), []));
}
