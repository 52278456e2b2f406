import type { Service } from '@/local/service';
import { openTestWallet } from '@/local/wallet/testWallet';
import { giftMigrations } from './redpackets';
import { seedWorld } from './seedWorld';
import { writeWalletPast } from './wallets';

export const seed: Service = {
  migrations: giftMigrations,
  register: (_hosts, context) => {
    // Handed over before the world is seeded. The promise of seedWorld is returned, so its failure
    // reaches whoever awaits register.
    context.chains.onFirstStart(writeWalletPast(openTestWallet(context.settings.dataFolder)));
    return seedWorld(context);
  },
};
