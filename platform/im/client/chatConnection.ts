import type { Answer } from './chat.types';
import type { ChatEvents } from './chatEvents';
import type { createConnection } from './connection';
import type { RecordReader } from './recordReader';

/** The signed-in connection that all calls of the chat object share. */
export interface ChatConnection {
  userID: string;
  call: ReturnType<typeof createConnection>['call'];
  events: ChatEvents;
  records: RecordReader;
}

/**
 * How long a message waits for the service before it counts as failed. The questions that guards ask
 * before a send wait as long, or a short tunnel would refuse what could have been sent behind it.
 */
export const SEND_PATIENCE = 30_000;
/** How long a call waits for the service that is as useful a day later, such as a read mark. */
export const A_DAY = 86_400_000;

export const done = <T>(data: T): Answer<T> => ({ code: 0, data });

export async function withoutData(work: Promise<unknown>): Promise<Answer> {
  await work;
  return done(undefined);
}
