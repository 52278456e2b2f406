import { describe, expect, it } from 'vitest';
import { avatarLetter, avatarPalette, handleImageUrl } from './people/avatarRules';
import { USER_AVATAR_DEFAULT } from './people/defaultPictures';
import { resolveAppSafeAreaBottom, resolveAppSafeAreaTop } from './page/safeAreaRules';
import { completeToast, type ToastRequest } from './toasts/toastRequest';
import { joinCodePoints, wholeCharacters } from './people/wholeCharacters';

describe('a toast stays as long as its text takes to read', () => {
  it.each<[ToastRequest, number]>([
    [{}, 3500],
    [{ text1: 'x'.repeat(20), text2: 'x'.repeat(10) }, 4850],
    [{ text1: 'x'.repeat(233) }, 13_985],
    [{ text1: 'x'.repeat(400) }, 14_000],
    [{ text1: 'x', visibilityTime: 0 }, 0],
  ])('%j: %i ms', (request, time) => expect(completeToast(request).visibilityTime).toBe(time));
});

describe('the space that system bars take', () => {
  it.each([
    [30, 24, undefined, 24],
    [34, 24, false, 0],
    [35, 24, false, 24],
    [35, -3, undefined, 0],
  ])('at the top, API level %i and inset %i: %s %i', (apiLevel, insetTop, edgeToEdge, top) => {
    const bars = { platform: 'android', apiLevel, insetTop, edgeToEdgeEnabled: edgeToEdge };
    expect(resolveAppSafeAreaTop(bars)).toBe(top);
  });

  it.each([
    [0, 48, 42, 48],
    [0, 48, 60, 60],
    [16, undefined, undefined, 16],
  ])('at the bottom, the largest of %s, %s and %s', (insetBottom, initial, native, bottom) => {
    const bars = { insetBottom, initialInsetBottom: initial, nativeInsetBottom: native };
    expect(resolveAppSafeAreaBottom({ platform: 'android', ...bars })).toBe(bottom);
  });
});

describe('characters are whole as people see them', () => {
  it.each([
    ['👩🏽‍🚀 Ada', '👩🏽‍🚀'],
    ['🇨🇳🇸🇪', '🇨🇳'],
    ['❤️ love', '❤️'],
    ['1️⃣ one', '1️⃣'],
    ['🏴󠁧󠁢󠁳󠁣󠁴󠁿x', '🏴󠁧󠁢󠁳󠁣󠁴󠁿'],
    ['e\u0301te', 'e\u0301'],
    [' bob ', 'b'],
    ['张伟', '张'],
    ['  ', ''],
  ])('%s begins with %s', (name, letter) => {
    expect(avatarLetter(name)).toBe(letter);
    // Phones cut by this rule.
    expect(joinCodePoints(name.trim())).toEqual(wholeCharacters(name.trim()));
  });
});

it.each([
  ['', '#DCEDFF'],
  ['A', '#D2F3F5'],
  ['a', '#F9E8D3'],
  ['7', '#DCEDFF'],
  ['张', '#D2F3F5'],
  ['😀', '#DCEDFF'],
])('the avatar of %s has the same colour on every phone', (text, bg) =>
  expect(avatarPalette(text).bg).toBe(bg),
);

it.each([
  ['', USER_AVATAR_DEFAULT],
  ['ftp://a.example/x.png', USER_AVATAR_DEFAULT],
  ['HTTPS://a.example/x.png', 'HTTPS://a.example/x.png'],
  ['https://a.example/Art/Logo.svg', 'https://a.example/Art/logo.png'],
  ['https://a.example/a.svg.svg', 'https://a.example/a.png.svg'],
  ['https://a.example/Logo.SVG', 'https://a.example/Logo.SVG'],
  ['https://a.example/a.svg?v=1', 'https://a.example/a.svg?v=1'],
])('the picture %s is loaded from %s', (url, loaded) => expect(handleImageUrl(url)).toBe(loaded));
