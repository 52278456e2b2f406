import type { FastifyInstance } from 'fastify';
import type { Accounts } from './accounts/accounts';
import type { Gate } from './accounts/gate';
import type { LocalChains } from './chain/localChains';
import type { Deeds } from './deeds';
import type { FileStore } from './files/fileStore';
import type { ImService } from './im/imService.types';
import type { Rooms } from './rooms/rooms';
import type { RoomsHost } from './rooms/roomsHost';
import type { LocalSettings } from './settings';
import type { Migration, Store } from './store/database';

/** Shared by all services. */
export interface LocalContext {
  settings: LocalSettings;
  store: Store;
  accounts: Accounts;
  gate: Gate;
  im: ImService;
  files: FileStore;
  chains: LocalChains;
  deeds: Deeds;
  /** Rooms for the sound and pictures of calls and lives. */
  rooms: Rooms;
  roomsHost: RoomsHost;
}

/** Three servers, each with an origin of its own: the app, the core API, and the pages that the app opens. */
export interface Hosts {
  app: FastifyInstance;
  api: FastifyInstance;
  web: FastifyInstance;
}

/** A service of this machine: the migrations of its tables, and the paths that it answers. */
export interface Service {
  migrations?: readonly Migration[];
  register?(hosts: Hosts, context: LocalContext): void | Promise<void>;
}
