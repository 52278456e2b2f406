import { parseJsonRecord, readCustomElemString } from '@/platform/im/customPayload';

interface TipContent {
  text: string;
  opMember?: TipPerson;
  memberList?: readonly TipPerson[];
}
interface TipPerson {
  userID: string;
  nick: string;
  nameCard: string;
}

const LONGEST_NOTICE = 32;
const oneLine = (text: string) => text.replace(/\s+/g, ' ').trim();

/** A tip may carry a whole announcement as JSON: it is cut to its first words. */
function withShortNotice(text: string): string {
  const from = text.indexOf('{');
  const record =
    from < 0 ? undefined : parseJsonRecord(text.slice(from, text.lastIndexOf('}') + 1));
  if (!record) return text;
  const notice = oneLine(readCustomElemString(record, 'content', 'title'));
  if (!notice && (record.version ?? null) === null) return text;
  const before = oneLine(text.slice(0, from));
  if (!notice) return before || text;
  const short = notice.length > LONGEST_NOTICE ? `${notice.slice(0, LONGEST_NOTICE)}...` : notice;
  return before ? `${before}「${short}」` : short;
}

/** Names members where the service wrote their ids, but never inside other words. */
function withNames(text: string, members: readonly TipPerson[]): string {
  return members.reduce((line, { userID, nameCard, nick }) => {
    const id = userID.trim();
    const name = nameCard.trim() || nick.trim();
    if (!id || !name || id === name) return line;
    const literal = id.replace(/[.*+?^${}()|[\]\\]/g, '\\$&');
    const alone = new RegExp(`(?<![A-Za-z0-9_-])${literal}(?![A-Za-z0-9_-])`, 'g');
    return line.replace(alone, () => name);
  }, text);
}

/** An event in a group, in one line. */
export const groupTipLine = ({ text, opMember, memberList = [] }: TipContent): string =>
  withNames(withShortNotice(text), opMember ? [opMember, ...memberList] : memberList);
