import { asIdText, type UnknownRecord } from '@/foundation/api/records';

/** A live room, passed on to a friend. Empty fields are left out. */
export interface LiveCardPayload {
  elemType: 'live';
  sessionId: string;
  title: string;
  coverUrl?: string;
  hostName?: string;
}

export interface ReplayCardPayload {
  elemType: 'replay';
  replayId: string;
  title: string;
  coverUrl?: string;
  hostName?: string;
  /** Month and day, as the replay pages write them. */
  liveDate?: string;
  durationSec?: number;
}

const trimmed = (value: unknown): string => (typeof value === 'string' ? value.trim() : '');

/** Fields with something in them. */
const filled = <Name extends string>(fields: Record<Name, string>): Partial<Record<Name, string>> =>
  Object.fromEntries(Object.entries(fields).filter(([, text]) => text !== '')) as Partial<
    Record<Name, string>
  >;

export const buildLiveCardPayload = ({
  sessionId,
  title,
  coverUrl,
  hostName,
}: Omit<LiveCardPayload, 'elemType'>): LiveCardPayload => ({
  elemType: 'live',
  sessionId: sessionId.trim(),
  title: title.trim(),
  ...filled({ coverUrl: trimmed(coverUrl), hostName: trimmed(hostName) }),
});

/** Live cards also come from senders that write numbers. */
export function parseLiveCardPayload(card: UnknownRecord): LiveCardPayload | null {
  const sessionId = asIdText(card.sessionId);
  if (asIdText(card.elemType) !== 'live' || !sessionId) return null;
  return buildLiveCardPayload({
    sessionId,
    title: asIdText(card.title),
    coverUrl: asIdText(card.coverUrl),
    hostName: asIdText(card.hostName),
  });
}

export const buildReplayCardPayload = ({
  replayId,
  title,
  durationSec,
  ...rest
}: Omit<ReplayCardPayload, 'elemType'>): ReplayCardPayload => ({
  elemType: 'replay',
  replayId: replayId.trim(),
  title: title.trim(),
  ...filled({
    coverUrl: trimmed(rest.coverUrl),
    hostName: trimmed(rest.hostName),
    liveDate: trimmed(rest.liveDate),
  }),
  ...(typeof durationSec === 'number' && { durationSec }),
});

export function parseReplayCardPayload(card: UnknownRecord): ReplayCardPayload | null {
  const replayId = trimmed(card.replayId);
  if (trimmed(card.elemType) !== 'replay' || !replayId) return null;
  return buildReplayCardPayload({
    replayId,
    title: trimmed(card.title),
    coverUrl: trimmed(card.coverUrl),
    hostName: trimmed(card.hostName),
    liveDate: trimmed(card.liveDate),
    ...(typeof card.durationSec === 'number' && { durationSec: card.durationSec }),
  });
}
