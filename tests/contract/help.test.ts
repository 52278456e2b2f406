// @vitest-environment happy-dom
import { expect, it } from 'vitest';
import { resolveMenuPath } from '@/ai/answers/menuPaths';
import { allTexts } from '@/foundation/i18n/texts/allTexts';
import { helpTexts } from '@/local/ai/helpTexts';

/**
 * The lookarounds leave the double asterisks out, so that only the bold path itself is kept.
 */
const ways = helpTexts
  .flatMap(({ en, zh }) => [en.text, zh.text])
  .flatMap((text) => text.match(/(?<=\*\*)[^*]* → [^*]*(?=\*\*)/g) ?? []);

it.each([...new Set(ways)])('the way "%s" that the help names leads to a page', (way) => {
  expect(resolveMenuPath(way)).toBeDefined();
});

it.each(['en', 'zh'] as const)(
  'help and texts (%s) name each way by the labels on it',
  (locale) => {
    const texts = Object.values(allTexts).map(([en, zh]): string => ({ en, zh })[locale]);
    const labels = texts.map((text) => text.toLowerCase());
    // The first step may end with a label after a space, so "see settings" passes where "settings"
    // is one. Later steps must match a label in full.
    const isLabel = (step: string, place: number) =>
      // Words may lead to the first step: "See Settings → …".
      labels.some((label) => step === label || (place === 0 && step.endsWith(` ${label}`)));
    // Quotes, commas, full stops and brackets end a match, which cuts the path out of its
    // sentence.
    const named = [...texts, ...helpTexts.map((topic) => topic[locale].text)].flatMap(
      (text) => text.match(/[^「“*.,(]+ → [^」”*.,(]+/g) ?? [],
    );
    const wrong = named.filter((way) => !way.trim().toLowerCase().split(' → ').every(isLabel));
    expect(wrong).toEqual([]);
  },
);
