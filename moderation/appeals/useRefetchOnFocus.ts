import { useFocusEffect } from '@react-navigation/native';
import { useCallback } from 'react';

/** Reads again whenever somebody comes to the page: what they did on another may have changed it. */
export function useRefetchOnFocus({ refetch }: { refetch: () => Promise<unknown> }): void {
  useFocusEffect(useCallback(() => void refetch(), [refetch]));
}
