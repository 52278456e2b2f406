import { useFocusEffect } from '@react-navigation/native';
import { useCallback } from 'react';
import { refreshTaskCenter } from '@/foundation/api/taskCenter/taskCalls';
import { toastFailure } from '@/foundation/ui/attempt';

const tell = toastFailure('assets.loadFailed');

/** Reads the Task Center again when the user returns to the page, and says so if `read` fails. */
export function useTaskCenterRefreshOnFocus(read: () => Promise<void> = refreshTaskCenter): void {
  useFocusEffect(
    useCallback(() => {
      let isHere = true;
      read().catch((error: unknown) => isHere && tell(error));
      return () => void (isHere = false);
    }, [read]),
  );
}
