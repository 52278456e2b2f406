import { useAppTheme } from '@/foundation/theme/theme';
import type { IMMessage } from '@/platform/im/models/messages';

/** The colours of a bubble and its content, for own and received messages. */
export function useBubbleColors({ flow }: Pick<IMMessage, 'flow'>) {
  const { v9, colors } = useAppTheme().theme;
  const onBrand = colors.textOnSolidPrimary;
  return flow === 'out'
    ? {
        ground: v9.brand,
        border: v9.brand,
        text: onBrand,
        quiet: 'rgba(255, 255, 255, 0.82)',
        link: onBrand,
        inset: 'rgba(255, 255, 255, 0.16)',
        accent: onBrand,
      }
    : {
        ground: v9.bgCard,
        border: v9.dividerSoft,
        text: v9.textTitle,
        quiet: v9.textSub,
        link: v9.brandDeep,
        inset: v9.bgField,
        accent: v9.brandDeep,
      };
}
