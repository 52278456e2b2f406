import type { IncomingHttpHeaders } from 'node:http';
import type { Socket } from 'node:net';
import type { Presence, Rights } from './rooms';
import type { Grants } from './tokens';

/** Lets a client with a checked token into its room; the socket is sent along. */
interface Entry {
  act: 'enter';
  grants: Grants;
  query: string;
  headers: IncomingHttpHeaders;
  /** Bytes that have already arrived on the socket, in base64. */
  head: string;
}

/** Orders to the rooms of this machine. */
export type RoomsCommand =
  | Entry
  | { act: 'allow'; room: string; person: string; rights: Rights }
  | { act: 'renewToken'; room: string; person: string; token: string }
  | { act: 'remove'; room: string; person: string }
  | { act: 'end'; room: string }
  | { act: 'cutLine'; person: string }
  | { act: 'film'; film: string; room: string; person: string; path: string }
  | { act: 'haltFilm' | 'endFilm'; film: string };

/** Reports from the rooms of this machine. */
export type RoomsReport =
  | Presence
  | { kind: 'liked'; room: string; likes: number }
  /** A film needs so many bytes more on the disk. */
  | { kind: 'filmGrows'; film: string; bytes: number }
  | { kind: 'filmEnded'; film: string };

/** Runs rooms: the forwarding server itself, or the process that it works in. */
export interface RoomsRunner {
  take(order: RoomsCommand, line?: Socket): void;
  /** Resolves once all recordings are written. */
  close(): Promise<void>;
}
