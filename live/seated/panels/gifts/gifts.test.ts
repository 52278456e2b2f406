import { expect, it } from 'vitest';
import { giftFiles } from './giftFiles';
import { placeGiftToast, type Placed } from './placeGiftToast';
import { queueGift } from './queueGift';

it('shows gifts below each other, and a fourth in the place of the eldest', () => {
  let shown: ({ name: string; sender: { userID: string } } & Placed)[] = [];
  const add = (name: string, userID = name) =>
    (shown = placeGiftToast(shown, { name, sender: { userID } }, 3));
  ['rose', 'cake', 'star'].forEach((name) => add(name));
  add('kite');
  expect(shown.map(({ name, place }) => [name, place])).toEqual([
    ['cake', 1],
    ['star', 2],
    ['kite', 0],
  ]);
  shown = shown.filter(({ name }) => name !== 'star');
  add('crown');
  expect(shown.at(-1)).toMatchObject({ name: 'crown', place: 2 });
  // Further gifts of one sender replace their own toast, not those of others.
  ['one', 'two', 'three'].forEach((name) => add(name, 'leo'));
  expect(shown.map(({ name }) => name)).toEqual(['kite', 'crown', 'three']);
});

it('plays the gifts of all givers in turn', () => {
  const gifts = ['leo 1', 'leo 2', 'leo 3', 'tom 1', 'leo 4', 'ada 1', 'tom 2'].map((url) => ({
    url,
    giver: url.slice(0, 3),
  }));
  const queue = gifts.reduce<typeof gifts>((waiting, next) => queueGift(waiting, next, 6), []);
  expect(queue.map(({ url }) => url)).toEqual([
    ...['leo 1', 'tom 1', 'ada 1'],
    ...['leo 2', 'tom 2', 'leo 3'],
  ]);
});

it.each([
  ['a.svg', 'b.svga', 'a.svg', 'b.svga'],
  ['', 'b.PNG?v=2', 'b.PNG?v=2', ''],
  ['a.svg', 'b.png', 'a.svg', ''],
  ['', '', '', ''],
])('of "%s" and "%s", "%s" is shown and "%s" played', (iconURL, resourceURL, icon, animation) =>
  expect(giftFiles({ iconURL, resourceURL })).toEqual({ icon, animation }),
);
