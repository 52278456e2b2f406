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

/** What every service works with. */
export interface LocalContext {
  settings: LocalSettings;
  store: Store;
  accounts: Accounts;
  gate: Gate;
  im: ImService;
  files: FileStore;
  chains: LocalChains;
  deeds: Deeds;
  /** Where people hear and see each other. */
  rooms: Rooms;
  roomsHost: RoomsHost;
}

/** Each has an origin of its own: the app, the core API, and the pages that it opens. */
export interface Hosts {
  app: FastifyInstance;
  api: FastifyInstance;
  web: FastifyInstance;
}

/** One of the services of this machine: what it keeps, and the paths that it answers. */
export interface Service {
  migrations?: readonly Migration[];
  register?(hosts: Hosts, context: LocalContext): void | Promise<void>;
}
