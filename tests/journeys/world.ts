import { test as base } from 'vitest';
import { World } from './phones';

/** `test` with a fresh world for each journey; a failed one leaves screenshots and its log. */
export const journey = base.extend<{ world: World }>({
  world: async ({ task }, provide) => {
    const world = await World.start();
    try {
      await provide(world);
    } finally {
      if (task.result?.state === 'fail') await world.keepEvidence(task.name);
      await world.stop();
    }
  },
});
