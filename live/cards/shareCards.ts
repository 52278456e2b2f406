import type { UnknownRecord } from '@/foundation/api/records';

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
/** Live cards also come from senders that write numbers. */
const loose = (value: unknown): string => String(value ?? '').trim();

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

export function parseLiveCardPayload(card: UnknownRecord): LiveCardPayload | null {
  const sessionId = loose(card.sessionId);
  if (loose(card.elemType) !== 'live' || !sessionId) return null;
  return buildLiveCardPayload({
    sessionId,
    title: loose(card.title),
    coverUrl: loose(card.coverUrl),
    hostName: loose(card.hostName),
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
