import { useIsFocused } from '@react-navigation/native';
import { useEffect, useEffectEvent } from 'react';
import { closeOnBack } from '@/platform/device/panels';

/** What one step back does on a page inside the tab, while that is looked at; else it leaves the tab. */
export function useBackHandler(goBack: (() => void) | undefined): void {
  const isHere = useIsFocused() && goBack !== undefined;
  const back = useEffectEvent(() => goBack?.());
  useEffect(() => (isHere ? closeOnBack(() => back()) : undefined), [isHere]);
}
