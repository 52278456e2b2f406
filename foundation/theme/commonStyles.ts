import { StyleSheet } from 'react-native';
import { typography } from './tokens';
import type { AppTheme } from './theme';

type CommonStyles = ReturnType<typeof buildCommonStyles>;

const builtFor = new WeakMap<AppTheme, CommonStyles>();

/** The styles that most screens share; built once for each theme record. */
export function commonStylesFor(theme: AppTheme): CommonStyles {
  const known = builtFor.get(theme);
  if (known) return known;
  const built = buildCommonStyles(theme);
  builtFor.set(theme, built);
  return built;
}

function buildCommonStyles({ v9, colors, radius }: AppTheme) {
  // On a solid ground a word is white in both themes.
  const onSolid = colors.textOnSolidPrimary;
  const header = {
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: 16,
  } as const;
  const card = { backgroundColor: v9.bgCard, borderRadius: radius.xl } as const;
  const button = {
    minHeight: 44,
    borderRadius: radius.lg,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 16,
  } as const;
  const buttonText = { ...typography.large, fontWeight: '600' } as const;
  const input = {
    minHeight: 44,
    borderRadius: radius.lg,
    paddingHorizontal: 12,
    // Without it a phone adds its own.
    paddingVertical: 0,
    color: v9.textTitle,
    fontSize: typography.body.fontSize,
  } as const;
  const line = StyleSheet.hairlineWidth;

  return StyleSheet.create({
    page: { flex: 1, backgroundColor: v9.bgPage },
    pageWhite: { flex: 1, backgroundColor: v9.bgCard },
    pagePadding: { flex: 1, backgroundColor: v9.bgPage, padding: 16 },
    body: { paddingHorizontal: 16, paddingBottom: 16, gap: 12 },
    sectionGap: { gap: 12 },

    header: { ...header, backgroundColor: v9.bgPage },
    headerWhite: { ...header, backgroundColor: v9.bgCard },
    headerTitle: { color: v9.textTitle, ...typography.title, fontWeight: '600' },
    headerAction: { color: v9.brandDeep, ...typography.large, fontWeight: '600' },
    headerIconBtn: { minWidth: 36, minHeight: 36, alignItems: 'center', justifyContent: 'center' },
    headerSide: { flexDirection: 'row', alignItems: 'center', gap: 12 },

    card: { ...card, padding: 16 },
    cardLg: { backgroundColor: v9.bgCard, borderRadius: radius.xxl, padding: 16 },
    cardFlat: { ...card, overflow: 'hidden' },
    listGroup: { ...card, overflow: 'hidden' },
    row: {
      minHeight: 48,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 16,
      paddingVertical: 12,
      backgroundColor: v9.bgCard,
    },
    /** With a picture of some 40 before its words. */
    pictureRow: {
      minHeight: 62,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 16,
      paddingVertical: 10,
    },
    pictureRowTexts: { flex: 1, minWidth: 0, gap: 2 },
    /** An icon in the place of such a picture. */
    iconTile: {
      width: 40,
      height: 40,
      borderRadius: 12,
      alignItems: 'center',
      justifyContent: 'center',
    },
    rowDivider: { borderBottomWidth: line, borderBottomColor: v9.dividerSoft },
    dividerSoft: { height: line, backgroundColor: v9.dividerSoft },
    divider: { height: line, backgroundColor: v9.divider },
    rowBody: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 12 },
    // Names in Arabic or Hebrew, too, begin beside the picture.
    rowTitle: { color: v9.textTitle, ...typography.large, flexShrink: 1, textAlign: 'left' },
    rowTitleMedium: {
      color: v9.textTitle,
      ...typography.large,
      fontWeight: '600',
      textAlign: 'left',
    },
    rowValue: { color: v9.textSub, ...typography.base },
    rowChevron: { color: v9.textSub, ...typography.large, marginLeft: 8 },

    btnPrimary: { ...button, backgroundColor: v9.brand },
    btnPrimaryText: { ...buttonText, color: onSolid },
    btnTonal: { ...button, backgroundColor: v9.brandSoft },
    btnTonalText: { ...buttonText, color: v9.brandDeep },
    btnTonalSm: {
      ...button,
      minHeight: 32,
      borderRadius: radius.md,
      paddingHorizontal: 12,
      backgroundColor: v9.brandSoft,
    },
    btnTonalSmText: { color: v9.brandDeep, ...typography.base, fontWeight: '600' },
    btnOutline: {
      ...button,
      backgroundColor: v9.bgCard,
      borderWidth: 1,
      borderColor: v9.divider,
    },
    btnOutlineText: { ...buttonText, color: v9.textTitle },
    btnDangerSolid: { ...button, backgroundColor: v9.dangerSolid },
    btnDangerSolidText: { ...buttonText, color: onSolid },
    btnDangerText: {
      ...button,
      backgroundColor: v9.bgCard,
      borderWidth: 1,
      borderColor: v9.dangerBorder,
    },
    btnDangerTextText: { ...buttonText, color: v9.dangerText },
    btnBlock: { alignSelf: 'stretch' },
    btnDisabled: { opacity: 0.4 },

    input: { ...input, backgroundColor: v9.bgCard, borderWidth: 1, borderColor: v9.divider },
    inputField: { ...input, backgroundColor: v9.bgField },
    /** For words of several lines. */
    inputArea: {
      ...input,
      ...typography.body,
      paddingVertical: 12,
      textAlignVertical: 'top',
      backgroundColor: v9.bgField,
    },
    searchWrap: {
      minHeight: 36,
      borderRadius: radius.lg,
      backgroundColor: v9.bgField,
      flexDirection: 'row',
      alignItems: 'center',
      paddingHorizontal: 10,
      gap: 6,
    },
    searchPlaceholder: { color: v9.textSub, ...typography.base },
    fieldLabel: { color: v9.textTitle, ...typography.base, fontWeight: '600' },

    pillTabRow: {
      flexDirection: 'row',
      backgroundColor: v9.bgField,
      borderRadius: radius.pill,
      padding: 3,
      gap: 2,
    },
    pillTab: {
      minHeight: 36,
      paddingHorizontal: 16,
      borderRadius: radius.pill,
      alignItems: 'center',
      justifyContent: 'center',
    },
    pillTabActive: { backgroundColor: v9.brand },
    pillTabText: { color: colors.textTertiary, ...typography.base, fontWeight: '600' },
    pillTabTextActive: { color: onSolid },

    titleLg: { color: v9.textTitle, ...typography.display, fontWeight: '700' },
    titleMd: { color: v9.textTitle, ...typography.heading, fontWeight: '700', textAlign: 'left' },
    sectionTitle: { color: v9.textTitle, ...typography.body, fontWeight: '700' },
    bodyText: { color: v9.textTitle, ...typography.body },
    subText: { color: v9.textSub, ...typography.small, textAlign: 'left' },
    /** Under a card, in line with its texts. */
    cardHint: { color: v9.textSub, ...typography.small, paddingHorizontal: 16 },
    linkText: { color: v9.brandDeep, ...typography.base, fontWeight: '600' },
    amountText: { color: v9.textTitle, ...typography.headline, fontWeight: '700' },
    dangerText: { color: v9.dangerText, ...typography.body },

    badgeDot: {
      minWidth: 18,
      height: 18,
      borderRadius: 9,
      backgroundColor: v9.dangerSolid,
      alignItems: 'center',
      justifyContent: 'center',
      paddingHorizontal: 5,
    },
    badgeDotText: { color: onSolid, ...typography.tiny, fontWeight: '600' },

    emptyWrap: { alignItems: 'center', paddingVertical: 48, paddingHorizontal: 32, gap: 8 },
    emptyTitle: {
      color: v9.textTitle,
      ...typography.large,
      fontWeight: '600',
      marginTop: 12,
    },
    emptySubtitle: { color: v9.textSub, ...typography.base, textAlign: 'center' },

    mask: { ...StyleSheet.absoluteFill, backgroundColor: v9.mask },
    sheet: {
      backgroundColor: v9.bgCard,
      borderTopLeftRadius: radius.xl,
      borderTopRightRadius: radius.xl,
      paddingTop: 12,
    },
    sheetHandle: {
      alignSelf: 'center',
      width: 36,
      height: 4,
      borderRadius: 2,
      backgroundColor: v9.divider,
      marginBottom: 8,
    },
    sheetTitle: {
      color: v9.textTitle,
      ...typography.title,
      fontWeight: '700',
      textAlign: 'center',
      marginBottom: 8,
    },
  });
}
