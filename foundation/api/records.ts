/** Readers for untrusted data, which check the type of every value. */
export type UnknownRecord = Readonly<Record<string, unknown>>;

export const isRecord = (value: unknown): value is UnknownRecord =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

export const asRecord = (value: unknown): UnknownRecord => (isRecord(value) ? value : {});

export const recordsOf = (value: unknown): UnknownRecord[] =>
  Array.isArray(value) ? value.filter(isRecord) : [];

export const asText = (value: unknown): string | undefined =>
  typeof value === 'string' ? value : undefined;

export const asFilledText = (value: unknown): string | undefined =>
  typeof value === 'string' && value.trim() !== '' ? value : undefined;

export const asNumber = (value: unknown): number | undefined =>
  typeof value === 'number' && Number.isFinite(value) ? value : undefined;

/** An id as the server likes to send it: text or number. */
export const asIdText = (value: unknown): string => {
  const isId = typeof value === 'string' || typeof value === 'number';
  return isId ? String(value).trim() : '';
};

export const isPresent = (value: unknown): boolean => value !== undefined && value !== null;
