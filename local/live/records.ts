import type { Migration, Store } from '@/local/store/database';

export const liveMigrations: Migration[] = [
  {
    name: 'lives',
    sql: `
      CREATE TABLE lives (
        id TEXT PRIMARY KEY, host INTEGER NOT NULL, title TEXT NOT NULL, coverUrl TEXT,
        isRecorded INTEGER NOT NULL, status TEXT NOT NULL,
        startedAt INTEGER NOT NULL, beatAt INTEGER NOT NULL
      );
      CREATE INDEX lives_by_status ON lives (status, startedAt);
      CREATE INDEX lives_by_host ON lives (host, status);
      CREATE TABLE live_guests (
        id TEXT PRIMARY KEY, live TEXT NOT NULL, account INTEGER NOT NULL,
        reason TEXT NOT NULL, status TEXT NOT NULL, askedAt INTEGER NOT NULL
      );
      CREATE INDEX live_guests_by_live ON live_guests (live, status);
      CREATE TABLE live_viewers (
        live TEXT NOT NULL, account INTEGER NOT NULL,
        isRemoved INTEGER NOT NULL DEFAULT 0, mutedUntil INTEGER NOT NULL DEFAULT 0,
        PRIMARY KEY (live, account)
      ) WITHOUT ROWID;
      CREATE INDEX live_viewers_by_mute ON live_viewers (mutedUntil);
      CREATE TABLE replays (
        id TEXT PRIMARY KEY, live TEXT NOT NULL UNIQUE, host INTEGER NOT NULL,
        title TEXT NOT NULL, coverUrl TEXT, status TEXT NOT NULL, reason TEXT,
        film TEXT, durationSec REAL, plays INTEGER NOT NULL DEFAULT 0,
        createdAt INTEGER NOT NULL, changedAt INTEGER NOT NULL, expireAt INTEGER NOT NULL
      );
      CREATE INDEX replays_by_host ON replays (host, createdAt);
      CREATE INDEX replays_by_status ON replays (status, createdAt);
    `,
  },
  {
    name: 'figures of lives',
    sql: `
      ALTER TABLE lives ADD COLUMN likes INTEGER NOT NULL DEFAULT 0;
      ALTER TABLE lives ADD COLUMN mostWatching INTEGER NOT NULL DEFAULT 0;
    `,
  },
];

export interface Live {
  id: string;
  host: number;
  title: string;
  coverUrl: string | null;
  isRecorded: number;
  status: 'prepared' | 'live' | 'ended';
  startedAt: number;
  /** When the host's app last said that it is on air. */
  beatAt: number;
  likes: number;
  /** The highest number of viewers at one moment. */
  mostWatching: number;
}

/** A viewer's request to join the host on stage, and what has become of it. */
export interface Guest {
  id: string;
  live: string;
  account: number;
  reason: string;
  status: 'waiting' | 'approved' | 'connected' | 'rejected' | 'left';
  askedAt: number;
}

export interface Replay {
  id: string;
  live: string;
  host: number;
  title: string;
  coverUrl: string | null;
  status:
    'recording' | 'processing' | 'pending_audit' | 'ready' | 'failed' | 'rejected' | 'expired';
  /** Why it was rejected. */
  reason: string | null;
  /** The name of its file. */
  film: string | null;
  durationSec: number | null;
  plays: number;
  createdAt: number;
  changedAt: number;
  expireAt: number;
}

export function addReplay(store: Store, replay: Replay): void {
  const columns = Object.keys(replay);
  store.run(
    `INSERT INTO replays (${columns.join(', ')}) VALUES (${columns.map(() => '?').join(', ')})
     ON CONFLICT DO NOTHING`,
    ...Object.values(replay),
  );
}
