import { useIsFocused } from '@react-navigation/native';
import { useEffect, useEffectEvent } from 'react';
import { closeOnBack } from '@/platform/device/panels';

/**
 * Handles the back button on a page inside the tab, while that page is on screen; without `goBack` it leaves the
 * tab.
 */
export function useBackHandler(goBack: (() => void) | undefined): void {
  const isHere = useIsFocused() && goBack !== undefined;
  const back = useEffectEvent(() => goBack?.());
  useEffect(() => (isHere ? closeOnBack(() => back()) : undefined), [isHere]);
}
