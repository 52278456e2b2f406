/** For one line in a place that can't grow: it follows the phone's larger text only so far. */
export const SNUG_TEXT = { numberOfLines: 1, maxFontSizeMultiplier: 1.15 } as const;
