import { z } from 'zod';

/** Letters of other scripts that look like those of our own name. */
const LOOKALIKES: Record<string, string> = {
  ν: 'v',
  ѵ: 'v',
  υ: 'v',
  о: 'o',
  ο: 'o',
  г: 'r',
  п: 'n',
  η: 'n',
  а: 'a',
  α: 'a',
  '0': 'o',
  ᴠ: 'v',
  ꓦ: 'v',
  ᴏ: 'o',
  ʀ: 'r',
  ɴ: 'n',
  ᴀ: 'a',
  ꮩ: 'v',
  ʋ: 'v',
  օ: 'o',
  ո: 'n',
  ɑ: 'a',
  '@': 'a',
};
/** Names that pass for Vorna's own, also with these additions; "™" reads as two letters. */
const OURS =
  /^(official|官方)?vorn[a4]((tm|ai|official|team|support|service|help|desk|center|admin|staff|wallet|payments?|security|system|community|官方|客服|助手|团队|中心|社群|社区)+\d*)?$/;
const UNSEEN = /[\p{C}\p{Z}\p{M}\u115F\u1160\u3164\uFFA0\u2800]/gu;

/** Puts a name on one line, because it shows within sentences. */
export const inOneLine = (name: string): string => name.replace(/\s+/g, ' ');

/** Whether a person or a group may have this name: it is visible, and doesn't pass for Vorna's own. */
export function isAllowedName(name: string): boolean {
  const seen = name.normalize('NFKD').replace(UNSEEN, '');
  const letters = [...seen.toLowerCase()].map((letter) => LOOKALIKES[letter] ?? letter).join('');
  return seen !== '' && !OURS.test(letters.replace(/[^\p{L}\p{N}]/gu, ''));
}

/** The schema for the names that people give themselves. */
export const personName = z
  .string()
  .trim()
  .overwrite(inOneLine)
  .min(1, 'Tell others your name')
  .max(60)
  .refine(isAllowedName, 'Choose another name');
