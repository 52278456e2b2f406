import { useMemo } from 'react';
import { useAppTheme, type AppTheme } from '@/foundation/theme/theme';

export type ChatUIColors = ReturnType<typeof chatUIColorsFor>;

function chatUIColorsFor({ v9 }: AppTheme) {
  return {
    surface: v9.bgPage,
    surfaceMuted: v9.bgCard,
    text: v9.textTitle,
    textSecondary: v9.textSub,
    border: v9.divider,
    borderStrong: v9.divider,
    /** Tint of a pinned conversation's row. */
    pin: 'rgba(255, 193, 7, 0.35)',
    toolboxLink: v9.brand,
    inputBar: v9.bgPage,
    bubbleBorder: v9.dividerSoft,
    bubbleIn: v9.bgCard,
    bubbleOut: v9.brand,
    /** Ring and tick of a message that the other one has read. */
    read: '#34A176',
    /** The menu of a message, dark in both themes like a toast. */
    popover: '#2B303B',
    popoverLine: 'rgba(255, 255, 255, 0.14)',
    popoverText: '#FFFFFF',
    popoverDanger: '#FFB4A4',
  };
}

/** Colours of the chat screens; the record changes only with the theme. */
export function useChatUIColors(): ChatUIColors {
  const { theme } = useAppTheme();
  return useMemo(() => chatUIColorsFor(theme), [theme]);
}

/** The same in both themes. */
export const chatAccents = {
  /** The line beside a forwarded history. */
  history: '#F59E0B',
  /** The flash over a message that was searched for. */
  found: '#FF9C19',
  /** Under the white words of a row's actions. */
  mute: '#667085',
  markRead: '#1F7A6A',
} as const;
