import { asIdText, asRecord, isRecord, type UnknownRecord } from '@/foundation/api/records';
import { TYPES } from './constants';

const FIELDS = ['data', 'Data', 'description', 'desc', 'Description', 'extension'] as const;
type Field = (typeof FIELDS)[number];

/** The fields of a custom message, from any of its forms. Absent and empty ones are missing. */
export type CustomElemPayload = Partial<Record<Field, unknown>>;

/** A JSON object out of a text; undefined for anything else. */
export function parseJsonRecord(text: unknown): UnknownRecord | undefined {
  if (typeof text !== 'string' || !text.trimStart().startsWith('{')) return undefined;
  try {
    const value: unknown = JSON.parse(text);
    return isRecord(value) ? value : undefined;
  } catch {
    return undefined;
  }
}

function callOf(message: UnknownRecord, method: string): UnknownRecord {
  const run = message[method];
  if (typeof run !== 'function') return {};
  try {
    return asRecord(run.call(message));
  } catch {
    return {};
  }
}

/** The bodies of a message as the service's own interface writes them. */
function customBodies({ messageBody }: UnknownRecord): unknown[] {
  if (!Array.isArray(messageBody)) return [];
  return messageBody
    .map(asRecord)
    .filter(({ MsgType }) => String(MsgType).toLowerCase().includes('custom'))
    .map(({ MsgContent }) => MsgContent);
}

/**
 * Reads a custom message from the engine's model, the record under it or the service's raw form.
 * They are asked in this order, and the first that has a field decides it.
 */
export function getRawCustomElemPayload(message: unknown): CustomElemPayload {
  const model = asRecord(message);
  const raw = asRecord(model._message);
  const content = callOf(model, 'getMessageContent');
  const sources = [
    model.payload,
    callOf(model, 'getMessage').payload,
    raw.payload,
    ...customBodies(raw),
    content,
    parseJsonRecord(content.custom),
    // The services have no display text: it is made of the description.
    parseJsonRecord(asRecord(model.payload).description),
  ].map(asRecord);

  const payload: CustomElemPayload = {};
  for (const field of FIELDS) {
    const value = sources.map((source) => source[field]).find((one) => (one ?? '') !== '');
    if (value !== undefined) payload[field] = value;
  }
  return payload;
}

/** The first of these fields with something in it, trimmed; else "". */
export function readCustomElemString(record: UnknownRecord, ...keys: readonly string[]): string {
  for (const key of keys) {
    const value = record[key];
    if (typeof value === 'string' && value.trim() !== '') return value.trim();
  }
  return '';
}

/** What stands in the "data" of a card, or the card itself. A card that says what it is may have an object there. */
function unwrapped(card: UnknownRecord): UnknownRecord {
  const inner = card.Data ?? card.data;
  if (isRecord(inner)) return kindsOf(card).some((kind) => kind !== '') ? card : inner;
  return parseJsonRecord(inner) ?? card;
}

/** The card's own JSON. Some senders wrap it once more into "data". */
export function parseCustomElemDataJson(payload: UnknownRecord): UnknownRecord | null {
  const outer = parseJsonRecord(readCustomElemString(payload, 'data', 'Data'));
  return outer ? unwrapped(outer) : null;
}

export const elemTypeOf = (card: UnknownRecord): string => asIdText(card.elemType).toLowerCase();
/** Senders spell the field in three ways. */
export const businessIdOf = (card: UnknownRecord): string =>
  asIdText(card.businessID ?? card.businessId ?? card.BusinessId).toLowerCase();
/** Signals of calls have one more name for it, and their letter case counts. */
export const signalIdOf = (card: UnknownRecord): string =>
  asIdText(card.biz ?? card.businessID ?? card.businessId);

/** Everything that a reader may take this card for, in lower case. */
export const kindsOf = (card: UnknownRecord): string[] =>
  [elemTypeOf, businessIdOf, signalIdOf].map((read) => read(card).toLowerCase());

/** Some services leave the data empty, and put the card beside it: only what names its kind is one. */
function cardBesideData(message: unknown, payload: CustomElemPayload): UnknownRecord | undefined {
  const { type, cloudCustomData } = asRecord(message);
  if (type !== TYPES.MSG_CUSTOM) return undefined;
  return [cloudCustomData, payload.extension, payload.description]
    .map(parseJsonRecord)
    .find((record) => record && kindsOf(record).some(Boolean));
}

/**
 * The card in a message, whatever form the message came in. Some senders wrap it in "data" up to three times.
 * Phones find every card here, and so do the services: what they let pass as harmless is nothing else there.
 */
export function cardRecordOf(message: unknown): UnknownRecord {
  const payload = getRawCustomElemPayload(message);
  const data = payload.data ?? payload.Data;
  const card = isRecord(data) ? data : parseCustomElemDataJson(payload);
  return card ? unwrapped(card) : (cardBesideData(message, payload) ?? {});
}

const PLACEHOLDERS = new Set(['', '[custom message]', 'custom message', 'chat.custommessage']);

/** Whether a description says something about the message, or only that it is a custom one. */
export function isUsableCustomDescription(text: unknown): text is string {
  if (typeof text !== 'string') return false;
  return !PLACEHOLDERS.has(text.trim().toLowerCase()) && !text.includes('自定义消息');
}

export function readCustomMessageDescription(message: unknown): string {
  const payload = getRawCustomElemPayload(message);
  const description = readCustomElemString(payload, 'description', 'desc', 'Description');
  if (isUsableCustomDescription(description)) return description;
  const { custom } = callOf(asRecord(message), 'getMessageContent');
  return isUsableCustomDescription(custom) ? custom.trim() : '';
}

/** What a message without a card says. Some services write it where others have the card. */
export function readCustomMessageWords(message: unknown): string {
  const payload = getRawCustomElemPayload(message);
  const words = readCustomElemString(payload, 'data', 'Data', 'extension');
  return readCustomMessageDescription(message) || (words.startsWith('{') ? '' : words);
}

/** The text that stands for a custom message of an unknown kind. */
export function resolveCustomElementDisplayData(message: unknown): string {
  const { text, custom } = callOf(asRecord(message), 'getMessageContent');
  return (
    readCustomMessageDescription(message) ||
    [text, custom].find(isUsableCustomDescription)?.trim() ||
    '[Custom Message]'
  );
}
