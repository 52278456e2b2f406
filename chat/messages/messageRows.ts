import type { IMMessage } from '@/platform/im/models/messages';
import { getMessageRenderKey } from './presentation';

/** A message as the list draws it: a new object only when something in it changed. */
export interface MessageRowData<M extends IMMessage = IMMessage> {
  renderKey: string;
  message: M;
  startsDay: boolean;
  /** Belongs to the message before it, or after it: same sender, shortly one after the other. */
  joinsPrevious: boolean;
  joinsNext: boolean;
}

const JOINED_WITHIN_S = 300;

function shouldJoinChatMessages(earlier: IMMessage, later: IMMessage): boolean {
  if (earlier.from !== later.from || earlier.isRevoked || later.isRevoked) return false;
  const between = later.time - earlier.time;
  // Until the service has a message, the sender's own clock tells its time.
  const isOnItsWay = later.status === 'unSend' || earlier.status === 'unSend';
  return (
    (isOnItsWay ? Math.abs(between) : between) <= JOINED_WITHIN_S && (between >= 0 || isOnItsWay)
  );
}

/**
 * Whether a message still falls on the day of the one asked before. What has waited below newer ones since yesterday,
 * such as a payment, begins no day either.
 */
function dayWatch(): (message: IMMessage) => boolean {
  let [start, end] = [0, 0];
  return ({ time, sequence }) => {
    if (time < end && (time >= start || sequence === undefined)) return true;
    const date = new Date(time * 1000);
    start = new Date(date.getFullYear(), date.getMonth(), date.getDate()).getTime() / 1000;
    end = new Date(date.getFullYear(), date.getMonth(), date.getDate() + 1).getTime() / 1000;
    return false;
  };
}

/**
 * Rows of unchanged messages stay the same objects, so that only changed ones are drawn again. Whether a row begins a
 * day, or names its sender, is known with the message before it: unless the messages are the whole history, the oldest
 * one waits for that. So no row changes its height when older ones come above it.
 */
export function buildMessageRows<M extends IMMessage>(
  messages: readonly M[],
  former: ReadonlyMap<string, MessageRowData<M>>,
  /** Lines about events in the chat end a run of one sender. */
  isLine: (message: M) => boolean,
  isWhole: boolean,
): MessageRowData<M>[] {
  const rows: MessageRowData<M>[] = [];
  const isSameDay = dayWatch();
  let startsDay = messages[0] !== undefined && !isSameDay(messages[0]);
  let joinsPrevious = false;
  messages.forEach((message, index) => {
    const after = messages[index + 1];
    const nextStartsDay = after !== undefined && !isSameDay(after);
    const joinsNext =
      after !== undefined &&
      !nextStartsDay &&
      shouldJoinChatMessages(message, after) &&
      !isLine(message) &&
      !isLine(after);
    const known = former.get(message.ID);
    const isSame =
      known?.message === message &&
      known.startsDay === startsDay &&
      known.joinsPrevious === joinsPrevious &&
      known.joinsNext === joinsNext;
    rows.push(
      isSame
        ? known
        : {
            renderKey: getMessageRenderKey(message),
            message,
            startsDay,
            joinsPrevious,
            joinsNext,
          },
    );
    startsDay = nextStartsDay;
    joinsPrevious = joinsNext;
  });
  return isWhole || rows.length === 1 ? rows : rows.slice(1);
}
