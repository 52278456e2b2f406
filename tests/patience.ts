import { vi } from 'vitest';

const { waitFor } = vi;
// As `expect.poll` by `vitest.config.mts`: on a busy machine, the usual second is soon over.
vi.waitFor = (callback, options = 30_000) => waitFor(callback, options);
