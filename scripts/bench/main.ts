import { measureApp } from './app';
import { measureContacts } from './contacts';
import { measureCrowd } from './crowd';
import { measureFeed } from './feed';
import { measureGroups } from './groups';
import { measureList } from './list';
import { measureIm, type Measurement } from './im';
import { measureMoney } from './money';
import { measureTown } from './town';
import { measureWallet } from './wallet';

/** Each part of the app brings its own measurements: `npm run bench`, or `npm run bench im` for one part. */
const parts: Record<string, () => Promise<Measurement[]>> = {
  im: () => measureIm(),
  crowd: async () => [
    ...(await measureCrowd(200, 20)),
    ...(await measureCrowd(5000, 2)),
    ...(await measureTown(1000, 20)),
  ],
  groups: measureGroups,
  app: measureApp,
  list: measureList,
  feed: measureFeed,
  contacts: measureContacts,
  wallet: measureWallet,
  money: measureMoney,
};

async function main(wanted: string[]) {
  const unknown = wanted.find((part) => !parts[part]);
  if (unknown)
    throw new Error(`There is no "${unknown}"; there are: ${Object.keys(parts).join(', ')}`);
  for (const [part, measure] of Object.entries(parts)) {
    if (wanted.length > 0 && !wanted.includes(part)) continue;
    console.info(`\n${part}: medians in ms`);
    for (const { what, ms } of await measure()) console.info(ms.toFixed(1).padStart(8), what);
  }
}

main(process.argv.slice(2))
  .catch((error: unknown) => {
    console.error(error instanceof Error ? error.message : error);
    process.exitCode = 1;
  })
  // The browser that all measurements share would keep this process.
  .finally(() => process.exit());
