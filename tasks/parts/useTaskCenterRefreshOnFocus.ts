import { useFocusEffect } from '@react-navigation/native';
import { useCallback } from 'react';
import { refreshTaskCenter } from '@/foundation/api/taskCenter/taskCalls';

/** Reads the Task Center again when the user returns to the page. */
export function useTaskCenterRefreshOnFocus(): void {
  useFocusEffect(useCallback(() => void refreshTaskCenter(), []));
}
