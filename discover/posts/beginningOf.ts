/** About what a line of a narrow phone holds: a letter counts one, a Chinese character two. */
const LINE = 40;
const SHOWN = 8 * LINE;
/** Nobody taps for the sake of a few words. */
const LONG = 12 * LINE;

/** Emoji take two units of a text, most others that are wide lie in these ranges. */
const isWide = (sign: string) =>
  sign.length > 1 ||
  /[\u1100-\u11ff\u2e80-\ua4cf\uac00-\ud7ff\uf900-\ufaff\uff00-\uff60]/.test(sign);
/** A word that is cut in two, or what would have joined the next emoji to the last. */
const LOOSE_END = /(?<=\s)\S{1,30}$|\u200d$/;
/** Three dots follow. */
const PAUSE = /[\s.,;:…，。；：]+$/;

/** How a long text begins, cut between two words; undefined for one that can be shown whole. */
export function beginningOf(text: string): string | undefined {
  let used = 0;
  let end = 0;
  for (const sign of text) {
    if (sign === '\n') used += LINE - (used % LINE);
    else used += isWide(sign) ? 2 : 1;
    if (used <= SHOWN) end += sign.length;
    if (used > LONG) return text.slice(0, end).replace(LOOSE_END, '').replace(PAUSE, '');
  }
  return undefined;
}
