import { useAppTheme } from '@/foundation/theme/theme';
import type { IMMessage } from '@/platform/im/models';

/** Ground, text and quiet text of a bubble, by whose it is. */
export function useBubbleColors({ flow }: Pick<IMMessage, 'flow'>) {
  const { v9, colors } = useAppTheme().theme;
  return flow === 'out'
    ? { ground: v9.brand, text: colors.textOnSolidPrimary, quiet: 'rgba(255,255,255,0.78)' }
    : { ground: v9.bgCard, text: v9.textTitle, quiet: v9.textSub };
}
