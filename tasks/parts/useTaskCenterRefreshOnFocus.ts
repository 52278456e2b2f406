import { useFocusEffect } from '@react-navigation/native';
import { useCallback } from 'react';
import { pullTaskCenter } from '@/foundation/api/taskCenter/taskCalls';
import { toastFailure } from '@/foundation/ui/attempt';

const tell = toastFailure('assets.loadFailed');

/** Reads the Task Center again when the user returns to the page, and says so if that fails. */
export function useTaskCenterRefreshOnFocus(): void {
  useFocusEffect(
    useCallback(() => {
      let isHere = true;
      pullTaskCenter().catch((error: unknown) => isHere && tell(error));
      return () => void (isHere = false);
    }, []),
  );
}
