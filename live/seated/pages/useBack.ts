import { useIsFocused } from '@react-navigation/native';
import { useEffect, useEffectEvent } from 'react';
import { closeOnBack } from '@/platform/device/panels';

/** What one step back does on a page inside the tab, while that is looked at. */
export function useBack(goBack: () => void): void {
  const isFocused = useIsFocused();
  const back = useEffectEvent(goBack);
  useEffect(() => (isFocused ? closeOnBack(() => back()) : undefined), [isFocused]);
}
