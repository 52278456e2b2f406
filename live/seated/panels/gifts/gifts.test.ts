import { expect, it } from 'vitest';
import { giftFiles } from './giftFiles';
import { placeGiftToast, type Placed } from './placeGiftToast';

it('shows gifts below each other, and a fourth in the place of the eldest', () => {
  let shown: ({ name: string } & Placed)[] = [];
  const add = (name: string) => (shown = placeGiftToast(shown, { name }, 3));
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
});

it.each([
  ['a.svg', 'b.svga', 'a.svg', 'b.svga'],
  ['', 'b.PNG?v=2', 'b.PNG?v=2', ''],
  ['a.svg', 'b.png', 'a.svg', ''],
  ['', '', '', ''],
])('of "%s" and "%s", "%s" is shown and "%s" played', (iconURL, resourceURL, icon, animation) =>
  expect(giftFiles({ iconURL, resourceURL })).toEqual({ icon, animation }),
);
