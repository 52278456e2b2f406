import type { Store } from '@/local/store/database';
import type { Journal } from './journal';
import type { Connections } from './connections/connections';

/** What every part of the chat service stands on: what is kept, what has changed, who hears of it. */
export interface ServiceContext {
  store: Store;
  journal: Journal;
  connections: Connections;
}
