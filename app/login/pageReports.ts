/** The fields that the sign-in page may report of its errors; all others are dropped. */
export interface LoginWebErrorReport {
  source?: string;
  kind?: string;
  reason?: string;
  online?: boolean;
  href?: string;
  message?: string;
  filename?: string;
  lineno?: number;
  colno?: number;
  rejectionReason?: string;
  resourceUrl?: string;
  tagName?: string;
  timestamp?: number;
}

/** Removes the query and fragment of an address, which may contain tokens. */
function reducedUrl(text: string): string {
  const cut = text.slice(0, 2000);
  try {
    const { protocol, origin, pathname } = new URL(cut);
    return /^https?:$/.test(protocol) ? origin + pathname : protocol;
  } catch {
    return (cut.split('#')[0] ?? '').split('?')[0] ?? '';
  }
}

const text = (length: number) => (value: unknown) =>
  typeof value === 'string' ? value.slice(0, length) : undefined;
const url = (value: unknown) => (typeof value === 'string' ? reducedUrl(value) : undefined);
const number = (value: unknown) =>
  typeof value === 'number' && Number.isFinite(value) ? value : undefined;
const flag = (value: unknown) => (typeof value === 'boolean' ? value : undefined);

export function sanitizeLoginWebErrorPayload(value: unknown): LoginWebErrorReport | undefined {
  if (typeof value !== 'object' || value === null || Array.isArray(value)) return undefined;
  const given = value as Record<string, unknown>;
  const report: LoginWebErrorReport = {
    source: text(40)(given.source),
    kind: text(40)(given.kind),
    reason: text(80)(given.reason),
    online: flag(given.online),
    href: url(given.href),
    message: text(1000)(given.message),
    filename: url(given.filename),
    lineno: number(given.lineno),
    colno: number(given.colno),
    rejectionReason: text(1000)(given.rejectionReason),
    resourceUrl: url(given.resourceUrl),
    tagName: text(40)(given.tagName),
    timestamp: number(given.timestamp),
  };
  return Object.fromEntries(Object.entries(report).filter(([, field]) => field !== undefined));
}
