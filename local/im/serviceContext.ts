import type { Store } from '@/local/store/database';
import type { Journal } from './journal';
import type { Connections } from './connections/connections';

/** Shared by all parts of the chat service: the store, the revisions of changes, and the connected phones. */
export interface ServiceContext {
  store: Store;
  journal: Journal;
  connections: Connections;
}
