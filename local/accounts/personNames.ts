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
};
/** With these around it, our name still speaks for us; "™" reads as two letters. */
const OURS =
  /^(official|官方)?vorna((tm|ai|official|team|support|service|help|desk|center|admin|security|system|community|官方|客服|助手|团队|中心|社群|社区)+\d*)?$/;
const UNSEEN = /[\p{C}\p{Z}\p{M}\u115F\u1160\u3164\uFFA0\u2800]/gu;

/** A name stands within sentences, which would end with its first line. */
export const inOneLine = (name: string): string => name.replace(/\s+/g, ' ');

/** Whether somebody, or their group, may be called that: others can see it, and it isn't Vorna's own name. */
export function isFreeName(name: string): boolean {
  const seen = name.normalize('NFKD').replace(UNSEEN, '');
  const letters = [...seen.toLowerCase()].map((letter) => LOOKALIKES[letter] ?? letter).join('');
  return seen !== '' && !OURS.test(letters.replace(/[^\p{L}\p{N}]/gu, ''));
}

/** As people name themselves in a form. */
export const personName = z
  .string()
  .trim()
  .overwrite(inOneLine)
  .min(1, 'Tell others your name')
  .max(60)
  .refine(isFreeName, 'Choose another name');
