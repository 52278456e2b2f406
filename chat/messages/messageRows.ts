import type { MessageModel } from '@/platform/im/models';

/** One message as the list draws it: a new object only when something in it changed. */
export interface MessageRowData {
  key: string;
  message: MessageModel;
  /** Stands above the message: a new day, or a pause in the talk. */
  showsTime: boolean;
  /** Belongs to the message before it, or after it: same sender, shortly one after the other. */
  joinsPrevious: boolean;
  joinsNext: boolean;
}

const PAUSE_S = 10 * 60;
const JOINED_S = 5 * 60;

const isPlain = ({ type, isRevoked }: MessageModel) =>
  !isRevoked && type !== 'TIMGroupTipElem' && type !== 'TIMGroupSystemNoticeElem';

function belongTogether(a: MessageModel | undefined, b: MessageModel | undefined): boolean {
  return !!a && !!b && a.from === b.from && isPlain(a) && isPlain(b) && b.time - a.time <= JOINED_S;
}

const needsTime = (before: MessageModel | undefined, message: MessageModel) =>
  !before || message.time - before.time > PAUSE_S;

/** Rows of unchanged messages stay the same objects, so that only changed ones are drawn again. */
export function buildMessageRows(
  messages: readonly MessageModel[],
  former: ReadonlyMap<string, MessageRowData>,
): MessageRowData[] {
  return messages.map((message, index) => {
    const before = messages[index - 1];
    const after = messages[index + 1];
    const showsTime = needsTime(before, message);
    const joinsPrevious = !showsTime && belongTogether(before, message);
    const joinsNext = !!after && !needsTime(message, after) && belongTogether(message, after);
    const known = former.get(message.ID);
    const isSame =
      known?.message === message &&
      known.showsTime === showsTime &&
      known.joinsPrevious === joinsPrevious &&
      known.joinsNext === joinsNext;
    return isSame ? known : { key: message.ID, message, showsTime, joinsPrevious, joinsNext };
  });
}
