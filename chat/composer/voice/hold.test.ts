import { expect, it } from 'vitest';
import { nextHold, type Hold, type HoldEvent, type HoldOrder } from './hold';

const events: Record<string, HoldEvent> = {
  press: { type: 'press' },
  held: { type: 'held' },
  started: { type: 'started' },
  notStarted: { type: 'notStarted' },
  ontoCancel: { type: 'aim', intent: 'cancel' },
  offCancel: { type: 'aim', intent: 'send' },
  second: { type: 'progress', position: 1000 },
  minute: { type: 'progress', position: 60_000 },
  release: { type: 'release' },
  leave: { type: 'leave' },
};

it.each<[string, HoldOrder[]]>([
  ['press release', []],
  ['press held started second release', ['start', 'send']],
  ['press held started ontoCancel release', ['start', 'discard']],
  ['press held started ontoCancel offCancel release', ['start', 'send']],
  ['press held ontoCancel started release', ['start', 'discard']],
  ['press held release started second', ['start']],
  ['press held notStarted release', ['start']],
  ['press held started second leave release', ['start', 'discard']],
  ['press held started minute minute release', ['start', 'sendAtLimit']],
])('%s: %j', (story, orders) => {
  const given: HoldOrder[] = [];
  let hold: Hold = { phase: 'rest' };
  for (const word of story.split(' ')) {
    const [next, order] = nextHold(hold, events[word] ?? { type: 'leave' });
    hold = next;
    if (order) given.push(order);
  }
  expect(given).toEqual(orders);
  expect(hold).toEqual({ phase: 'rest' });
});
