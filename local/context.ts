import type { Accounts } from './accounts/accounts';
import type { FileStore } from './files/fileStore';
import type { ImService } from './im/imService.types';
import type { LocalSettings } from './settings';
import type { Store } from './store/database';

/** What every part of the local services works with. */
export interface LocalContext {
  settings: LocalSettings;
  store: Store;
  accounts: Accounts;
  im: ImService;
  files: FileStore;
}
