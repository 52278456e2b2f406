import type { IMMessage } from '@/platform/im/models/messages';

const ROUND = 18;
const JOINED = 6;

/** The side of the sender loses its round corners inside a run of messages. */
export function bubbleCorners(
  { flow }: Pick<IMMessage, 'flow'>,
  { joinsPrevious, joinsNext }: { joinsPrevious?: boolean; joinsNext?: boolean },
) {
  const top = joinsPrevious ? JOINED : ROUND;
  const bottom = joinsNext ? JOINED : ROUND;
  return flow === 'out'
    ? { borderRadius: ROUND, borderTopRightRadius: top, borderBottomRightRadius: bottom }
    : { borderRadius: ROUND, borderTopLeftRadius: top, borderBottomLeftRadius: bottom };
}
