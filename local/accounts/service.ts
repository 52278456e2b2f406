import type { Service } from '@/local/service';
import { registerAccountPaths } from './accountPaths';
import { accountMigrations } from './accounts';
import { arrivalMigrations } from './arrivals';
import { sessionMigrations } from './sessions';
import { registerSignInPaths } from './signInPaths';
import { walletMigrations } from './wallets';

export const accounts: Service = {
  migrations: [
    ...accountMigrations,
    ...arrivalMigrations,
    ...sessionMigrations,
    ...walletMigrations,
  ],
  register({ api }, context) {
    registerSignInPaths(api, context);
    registerAccountPaths(api, context);
  },
};
