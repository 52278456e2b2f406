/*
 * Shapes one stored message, with payload and atUserList as JSON text and revoker null while it
 * isn't recalled.
 */
import type { MessageType } from '@/platform/im/constants';

/** A message as it is kept. */
export interface MessageRow {
  conversation: number;
  seq: number;
  id: string;
  sender: string;
  time: number;
  type: MessageType;
  payload: string;
  cloudCustomData: string;
  atUserList: string | null;
  revoker: string | null;
  bornRev: number;
  rev: number;
}
