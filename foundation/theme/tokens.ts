/** Colours and sizes of the whole app. Sizes are density-independent points. */
export const spacing = {
  x1: 4,
  x1_5: 6,
  x2: 8,
  x3: 12,
  x4: 16,
  x5: 20,
  x6: 24,
  x8: 32,
  x10: 40,
} as const;

export const radius = { sm: 4, md: 8, lg: 12, xl: 16, xxl: 20, pill: 9999 } as const;

export const fontSize = { xs: 12, sm: 13, md: 15, lg: 17, headingSm: 20, headingMd: 24 } as const;

/** How large words are, each size with its height of line. */
export const typography = {
  display: { fontSize: 28, lineHeight: 34 },
  headline: { fontSize: 22, lineHeight: 28 },
  heading: { fontSize: 20, lineHeight: 26 },
  subheading: { fontSize: 18, lineHeight: 24 },
  title: { fontSize: 17, lineHeight: 23 },
  large: { fontSize: 16, lineHeight: 21 },
  body: { fontSize: 15, lineHeight: 22 },
  base: { fontSize: 14, lineHeight: 19 },
  small: { fontSize: 13, lineHeight: 18 },
  caption: { fontSize: 12, lineHeight: 16 },
  tiny: { fontSize: 11, lineHeight: 14 },
} as const;

/** The same in both themes: on pictures, on solid grounds and in codes to scan. */
export const fixedColors = {
  white: '#FFFFFF',
  black: '#000000',
  veil: 'rgba(0, 0, 0, 0.45)',
  deepVeil: 'rgba(0, 0, 0, 0.55)',
  /** Under white words that lie over a page for a moment. */
  notice: 'rgba(0, 0, 0, 0.8)',
  /** Behind a picture that is on its way. */
  behindPicture: '#F2F7FF',
  /** The dot of unread items beside an icon. */
  badge: '#FF3742',
  verified: '#0877FF',
  liked: '#EF4444',
  /** On a dark toast. */
  quietOnDark: '#D0D5DD',
  goldOnDark: '#F3DDAA',
} as const;

/** Shadows of small controls, toasts and windows. */
export const shadow = {
  low: '0 2px 10px rgba(0, 0, 0, 0.14)',
  middle: '0 6px 20px rgba(16, 24, 40, 0.12)',
  high: '0 12px 36px rgba(0, 0, 0, 0.26)',
} as const;

export const lightColors = {
  textPrimary: '#111827',
  textSecondary: '#6b7280',
  textTertiary: '#374151',
  textOnSolidPrimary: '#ffffff',
  textCritical: '#dc2626',
  bgCanvas: '#ffffff',
  bgSubtlePrimary: '#f9fafb',
  bgSubtleSecondary: '#f3f4f6',
  bgActionPrimary: '#0067FE',
  bgActionPrimaryHover: '#0050C8',
  bgActionTertiaryHover: '#f3f4f6',
  bgActionTertiarySelected: '#DFF0FE',
  borderInteractive: '#e5e7eb',
  dividerSoft: '#EEF0F3',
  borderFocused: '#0067FE',
  tabActiveBg: '#DFF0FE',
  tabActiveText: '#0067FE',
  iconPrimary: '#374151',
  iconSecondary: '#6b7280',
};

export type ThemeColors = Readonly<typeof lightColors>;

export const darkColors: ThemeColors = {
  textPrimary: '#f3f4f6',
  textSecondary: '#9ca3af',
  textTertiary: '#d1d5db',
  textOnSolidPrimary: '#ffffff',
  textCritical: '#f87171',
  bgCanvas: '#181A1F',
  bgSubtlePrimary: '#20232B',
  bgSubtleSecondary: '#2A2D36',
  bgActionPrimary: '#0067FE',
  bgActionPrimaryHover: '#0050C8',
  bgActionTertiaryHover: '#2A2D36',
  bgActionTertiarySelected: '#17253B',
  borderInteractive: '#3D4149',
  dividerSoft: '#33363E',
  borderFocused: '#0067FE',
  tabActiveBg: '#20232B',
  tabActiveText: '#38bdf8',
  iconPrimary: '#e2e8f0',
  iconSecondary: '#94a3b8',
};

export const v9LightColors = {
  brand: '#0067FE',
  brandSoft: '#DFF0FE',
  brandDeep: '#0050C8',
  danger: '#D9482F',
  /** A ground under white words. */
  dangerSolid: '#D3442C',
  bgPage: '#F5F6F8',
  bgTabBar: '#FAFBFC',
  bgCard: '#FFFFFF',
  bgField: '#EDEFF3',
  mask: 'rgba(0, 0, 0, 0.38)',
  divider: '#E8EAEE',
  textTitle: '#14181F',
  textSub: '#667085',
  dividerSoft: '#EEF0F3',
  dangerText: '#B23A24',
  dangerBorder: '#F3CFC6',
  redpacketPink: '#FBDCCA',
  redpacketBg: '#FFF4F0',
  gold: '#FFF1D6',
  pinRow: '#F3F8FF',
  iconTileBg: '#EAF3FF',
  income: '#16794A',
  incomeSoft: '#D9F2EB',
  outgo: '#B26A1B',
  outgoSoft: '#FAECD9',
};

export type V9Colors = Readonly<typeof v9LightColors>;

export const v9DarkColors: V9Colors = {
  brand: '#0067FE',
  brandSoft: '#17253B',
  brandDeep: '#66AFFF',
  danger: '#F0563A',
  dangerSolid: '#D3442C',
  bgPage: '#181A1F',
  bgTabBar: '#1D2026',
  bgCard: '#20232B',
  bgField: '#2A2D36',
  mask: 'rgba(0, 0, 0, 0.5)',
  divider: '#3D4149',
  textTitle: '#F3F4F6',
  textSub: '#9CA3AF',
  dividerSoft: '#33363E',
  dangerText: '#F08A6E',
  dangerBorder: '#5A2A22',
  redpacketPink: '#FBDCCA',
  redpacketBg: '#2A211F',
  gold: '#332B1A',
  pinRow: '#1C2A3B',
  iconTileBg: '#22303F',
  income: '#5BD39A',
  incomeSoft: '#1B3A2E',
  outgo: '#F0B26A',
  outgoSoft: '#3B2D1C',
};
