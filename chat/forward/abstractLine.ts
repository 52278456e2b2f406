import type { Translate } from '@/foundation/i18n/texts';
import { shownNick } from '@/foundation/people/shownNick';

export interface AbstractLine {
  sender: string;
  text: string;
}

/** Splits a line of the summary into sender and text. */
export function parseMergerAbstractLine(line: string): AbstractLine {
  const [, sender = '', text = line] = /^([^:：]+)[:：](.*)$/s.exec(line) ?? [];
  return { sender: sender.trim(), text: text.trim() };
}

/** A line of the summary as it is shown: the service writes the name of deleted accounts in English. */
export function shownAbstractLine(line: string, t: Translate): string {
  const { sender, text } = parseMergerAbstractLine(line);
  const name = shownNick(sender, t);
  return name === sender ? line : `${name}: ${text}`;
}
