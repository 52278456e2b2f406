import type { IncomingHttpHeaders } from 'node:http';
import type { Socket } from 'node:net';
import type { Presence, Rights } from './rooms';
import type { Grants } from './tokens';

/** Somebody at the door who has been let in; their line comes along. */
interface Entry {
  act: 'enter';
  grants: Grants;
  query: string;
  headers: IncomingHttpHeaders;
  /** What has come on the line already, in base64. */
  head: string;
}

/** What the rooms of this machine are told to do. */
export type Order =
  | Entry
  | { act: 'allow'; room: string; person: string; rights: Rights }
  | { act: 'remove'; room: string; person: string }
  | { act: 'end'; room: string }
  | { act: 'cutLine'; person: string }
  | { act: 'film'; film: string; room: string; person: string; path: string }
  | { act: 'haltFilm' | 'endFilm'; film: string };

/** What they tell of themselves. */
export type News =
  | Presence
  | { kind: 'liked'; room: string; likes: number }
  /** A film needs so many bytes more on the disk. */
  | { kind: 'filmGrows'; film: string; bytes: number }
  | { kind: 'filmEnded'; film: string };

/** Where rooms run, and how they are reached. */
export interface RoomsRunner {
  take(order: Order, line?: Socket): void;
  /** Once all is written and everybody has been told. */
  close(): Promise<void>;
}
