import { TYPES } from '@/platform/im/constants';
import type { IMMessage } from '@/platform/im/models';

type Told = Pick<IMMessage, 'type' | 'payload'>;

const tipOf = (message: Told) => {
  // `type` and `payload` belong together, which a record that was taken apart no longer shows.
  const { type, payload } = message as IMMessage;
  return type === TYPES.MSG_GRP_TIP ? payload : undefined;
};

/** Whether the last that happened to somebody in a group is that they were sent away. */
export function wasRemoved(messages: readonly Told[], user: string): boolean {
  const last = messages.findLast((message) =>
    tipOf(message)?.memberList.some(({ userID }) => userID === user),
  );
  return last !== undefined && tipOf(last)?.operationType === TYPES.GRP_TIP_MBR_KICKED_OUT;
}
