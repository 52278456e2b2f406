import type { Store } from '@/local/store/database';
import type { Journal } from './journal';
import type { Lines } from './lines/lines';

/** What every part of the chat service stands on: what is kept, what has changed, who hears of it. */
export interface Ground {
  store: Store;
  journal: Journal;
  lines: Lines;
}
