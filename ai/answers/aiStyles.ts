/*
 * Builds the styles of the assistant's chat from a theme and keeps them for as long as that theme
 * object exists. Components call aiStylesFor in every render and get the same record back, which
 * memoized children rely on to skip rendering. Colours come from the theme, while sizes are fixed
 * here or taken from the shared typography.
 */
import { StyleSheet } from 'react-native';
import type { AppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { FULL_LINES } from '@/foundation/ui/fullLines';

/**
 * Derived from what createStyles returns, so that a style added or removed there is known to the
 * components at once.
 */
export type AiStyles = ReturnType<typeof createStyles>;

/**
 * Keyed by the theme object itself: an equal copy would get styles of its own. The weak keys let a
 * theme that is no longer used be collected together with its styles.
 */
const builtFor = new WeakMap<AppTheme, AiStyles>();

/** How the chat with the assistant looks; built once for each theme record. */
export function aiStylesFor(theme: AppTheme): AiStyles {
  const known = builtFor.get(theme);
  if (known) return known;
  const built = createStyles(theme);
  builtFor.set(theme, built);
  return built;
}

/**
 * A list in the manner of CSS: a browser takes the first of these fonts that it finds.
 */
const MONOSPACED = 'Menlo, Consolas, "Roboto Mono", monospace';

function createStyles({ v9, colors }: AppTheme) {
  const hairline = StyleSheet.hairlineWidth;
  // `as const` keeps 'row' and 'center' as literal types; as plain strings they wouldn't fit the
  // style types once spread below.
  const row = { flexDirection: 'row', alignItems: 'center' } as const;
  // Shared by paragraphs, list markers and the words of an item, so that a marker lines up with
  // its text. The lineHeight has to come after the spread to win over one from the typography.
  const answer = { color: v9.textTitle, ...typography.body, lineHeight: 24 } as const;
  // Some values depend on each other. theirActions is indented by 42, the avatar's 32 plus the gap
  // of 10 in a line, so that the actions start below the bubble. bold and italic are looked up by
  // the kind of an inline run and must keep the parser's names. In a token row the texts take the
  // remaining width and may shrink to nothing (minWidth 0), which lets long titles be cut off,
  // while the value gets 45% at most. Tabular digits are equally wide, so amounts below each other
  // line up.
  return StyleSheet.create({
    fill: { flex: 1 },
    history: { minWidth: 44, minHeight: 44, justifyContent: 'center', paddingHorizontal: 8 },
    resting: { opacity: 0.4 },
    list: { paddingHorizontal: 16, paddingTop: 12, paddingBottom: 4 },

    message: { maxWidth: '84%', marginBottom: 14, gap: 6 },
    mine: { alignSelf: 'flex-end', alignItems: 'flex-end' },
    theirs: { alignSelf: 'flex-start' },
    wide: { maxWidth: '94%', width: '94%' },
    gallery: { width: '88%', maxWidth: '94%' },
    line: { flexDirection: 'row', gap: 10, maxWidth: '100%' },
    avatar: {
      width: 32,
      height: 32,
      borderRadius: 10,
      backgroundColor: v9.brand,
      alignItems: 'center',
      justifyContent: 'center',
    },
    bubble: {
      ...FULL_LINES,
      flexShrink: 1,
      borderRadius: 14,
      paddingHorizontal: 14,
      paddingVertical: 10,
      gap: 8,
    },
    bubbleWide: { flexGrow: 1 },
    myBubble: { backgroundColor: v9.brand, borderBottomRightRadius: 4 },
    myFiles: { alignItems: 'flex-end', paddingHorizontal: 0, paddingVertical: 0 },
    theirBubble: { backgroundColor: v9.bgCard, borderTopLeftRadius: 4 },
    question: { color: colors.textOnSolidPrimary, ...typography.body },
    questionBesideFiles: { color: v9.textTitle, ...typography.body },
    tool: { color: v9.textSub, ...typography.small },
    error: { color: v9.dangerText, ...typography.base },
    wait: { alignSelf: 'flex-start', height: 24 },

    actions: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 18, minHeight: 28 },
    theirActions: { marginLeft: 42 },
    action: { minHeight: 28, justifyContent: 'center' },
    actionText: { color: v9.textSub, ...typography.small },
    actionDanger: { color: v9.dangerText },

    body: { gap: 8 },
    answer,
    heading: { color: v9.textTitle, ...typography.body, fontWeight: '700' },
    bold: { fontWeight: '700' },
    way: { color: v9.brandDeep, fontWeight: '700' },
    italic: { fontStyle: 'italic' },
    inlineCode: { fontFamily: MONOSPACED, fontSize: typography.small.fontSize },
    item: { flexDirection: 'row' },
    marker: { ...answer, minWidth: 18 },
    itemText: { ...answer, flexShrink: 1 },
    rule: { height: hairline, backgroundColor: v9.divider, marginVertical: 4 },
    quote: { borderLeftWidth: 3, borderLeftColor: v9.divider, paddingLeft: 10 },
    quoteText: { color: v9.textSub, ...typography.small },
    code: {
      backgroundColor: v9.bgField,
      borderColor: v9.divider,
      borderWidth: hairline,
      borderRadius: 10,
      padding: 10,
      gap: 6,
    },
    codeLanguage: { color: v9.textSub, ...typography.caption },
    codeText: { color: v9.textTitle, fontFamily: MONOSPACED, ...typography.caption },

    tokens: {
      borderRadius: 12,
      borderWidth: hairline,
      borderColor: v9.divider,
      overflow: 'hidden',
    },
    token: { ...row, gap: 12, paddingHorizontal: 12, paddingVertical: 10 },
    tokenNext: { borderTopWidth: hairline, borderTopColor: v9.dividerSoft },
    tokenTexts: { flex: 1, minWidth: 0, gap: 2 },
    tokenTitle: { color: v9.textTitle, ...typography.base, fontWeight: '700' },
    tokenAbout: { color: v9.textSub, ...typography.caption, fontVariant: ['tabular-nums'] },
    tokenValue: {
      color: v9.textTitle,
      ...typography.base,
      fontWeight: '700',
      fontVariant: ['tabular-nums'],
      textAlign: 'right',
      maxWidth: '45%',
    },
    lines: { gap: 6 },

    sources: { borderTopWidth: hairline, borderTopColor: v9.divider, paddingTop: 8 },
    sourcesTitle: { color: v9.textSub, ...typography.caption, fontWeight: '600' },
    source: { ...row, minHeight: 44, gap: 8, paddingVertical: 4 },
    sourceTexts: { flex: 1, minWidth: 0 },
    sourceTitle: { color: v9.brandDeep, ...typography.base },
    sourceHost: { color: v9.textSub, ...typography.caption },
  });
}
