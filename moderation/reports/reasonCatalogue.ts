import type { UgcReportReason } from '@/foundation/api/reports';

/** The reasons for a report by category, each with the reason code that is sent. */
const CATEGORIES = {
  danger: { violence: 'other', weaponsDrugs: 'other', fraud: 'scam', gambling: 'other' },
  sexual: { sexualContent: 'sexual_content', suggestiveContent: 'sexual_content' },
  harassment: { insults: 'harassment', threats: 'harassment', sexualHarassment: 'harassment' },
  deception: { impersonation: 'scam', falseClaimsDetail: 'scam', fraudLink: 'scam' },
  infringement: { privacyInfringement: 'other', plagiarism: 'other' },
  web3: { phishing: 'scam', maliciousContract: 'scam', fakeAirdrop: 'scam', fakeToken: 'scam' },
  spam: { spam: 'spam', flooding: 'spam', maliciousTraffic: 'spam' },
  minor: { minorInappropriate: 'other' },
  other: { other: 'other' },
} as const satisfies Record<string, Record<string, UgcReportReason>>;

export type CategoryKey = keyof typeof CATEGORIES;
type KeysOf<T> = T extends unknown ? keyof T : never;
/** `falseInfo` is a quick reason without a category. */
export type ReasonKey = KeysOf<(typeof CATEGORIES)[CategoryKey]> | 'falseInfo';

export interface Reason {
  key: ReasonKey;
  reason: UgcReportReason;
}

export const categoryKeys = Object.keys(CATEGORIES) as CategoryKey[];

export const reasonsOf = (category: CategoryKey): Reason[] =>
  Object.entries<UgcReportReason>(CATEGORIES[category]).map(([key, reason]) => ({
    key: key as ReasonKey,
    reason,
  }));

/** The most frequent reasons: each opens its category. */
export const QUICK_REASONS: readonly (Reason & { category: CategoryKey })[] = [
  { key: 'plagiarism', category: 'infringement', reason: 'other' },
  { key: 'falseInfo', category: 'deception', reason: 'scam' },
  { key: 'spam', category: 'spam', reason: 'spam' },
];
