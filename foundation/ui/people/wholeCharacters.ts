// Hermes has no segmenter. Making one takes longer than using it.
const segmenter =
  typeof Intl !== 'undefined' && 'Segmenter' in Intl
    ? new Intl.Segmenter(undefined, { granularity: 'grapheme' })
    : undefined;

/**
 * A text's characters as people see them: an emoji with its skin tone, a family, a flag or a letter
 * with its accents is one.
 */
export function wholeCharacters(text: string): string[] {
  return segmenter
    ? Array.from(segmenter.segment(text), (part) => part.segment)
    : joinCodePoints(text);
}

const JOINER = 0x200d;

function isRegional(code: number): boolean {
  return code >= 0x1f1e6 && code <= 0x1f1ff;
}

/** Marks that belong to the character before them. */
function extendsCharacter(character: string, code: number): boolean {
  const isSkinTone = code >= 0x1f3fb && code <= 0x1f3ff;
  const isTag = code >= 0xe0020 && code <= 0xe007f;
  return code === JOINER || isSkinTone || isTag || /^\p{M}$/u.test(character);
}

export function joinCodePoints(text: string): string[] {
  const characters: string[] = [];
  let previous = 0;
  let flagIsOpen = false;
  for (const character of text) {
    const code = character.codePointAt(0) ?? 0;
    const closesFlag: boolean = flagIsOpen && isRegional(code);
    const belongs = previous === JOINER || closesFlag || extendsCharacter(character, code);
    if (belongs && characters.length > 0) characters[characters.length - 1] += character;
    else characters.push(character);
    flagIsOpen = isRegional(code) && !closesFlag;
    previous = code;
  }
  return characters;
}
