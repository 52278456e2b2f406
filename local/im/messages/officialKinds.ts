/** The cards that the app sends for people; whatever else is called "vorna…" or "redpacket…" is ours. */
const OF_PEOPLE: ReadonlySet<string> = new Set(['vorna_token_transfer']);
const OFFICIAL = /^(vorna_|redpacket)|av_call|tuicall|callkit|calling/;
const NAMES = ['elemType', 'businessID', 'businessId', 'BusinessId'];
/** Readers look for a card in all of these, also when it is wrapped in others of its like. */
const WRAPPINGS = ['data', 'Data', 'description', 'extension'];
const DEEPEST = 5;

function readRecord(value: unknown): Record<string, unknown> | undefined {
  if (typeof value === 'string') {
    try {
      return readRecord(JSON.parse(value) as unknown);
    } catch {
      return undefined;
    }
  }
  return value instanceof Object ? (value as Record<string, unknown>) : undefined;
}

/** Where a message has no card, phones take these words for a tip about a red packet. */
const TIP = /红包|链上失败|未通过校验|确认超时/;

function hasCard(payload: object): boolean {
  const card = 'data' in payload && readRecord(payload.data);
  return !!card && !card.data && !card.Data && NAMES.some((name) => card[name]);
}

/** Whether a message speaks for Vorna: of a payment, a notice, a call. Nobody may send that in their own name. */
export const isOfficial = (payload: object): boolean =>
  isOfficialCard(payload) || (!hasCard(payload) && TIP.test(Object.values(payload).join(' ')));

function isOfficialCard(card: unknown, depth = 0): boolean {
  const record = readRecord(card);
  if (!record) return false;
  if (depth > DEEPEST) return true;
  const kinds = NAMES.map((name) => String(record[name] ?? '').trim()).map((kind) =>
    kind.toLowerCase(),
  );
  return (
    kinds.some((kind) => OFFICIAL.test(kind) && !OF_PEOPLE.has(kind)) ||
    WRAPPINGS.some((name) => isOfficialCard(record[name], depth + 1))
  );
}
