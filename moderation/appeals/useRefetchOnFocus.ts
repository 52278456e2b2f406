import { useFocusEffect } from '@react-navigation/native';
import { useCallback } from 'react';

/** Reads the data again whenever the page is shown, as other pages may have changed it. */
export function useRefetchOnFocus({ refetch }: { refetch: () => Promise<unknown> }): void {
  useFocusEffect(useCallback(() => void refetch(), [refetch]));
}
