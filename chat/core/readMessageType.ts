import { TYPES, type MessageType } from '@/platform/im/constants';

/** The types as phones number them. */
const NUMBERED: readonly (MessageType | undefined)[] = [
  undefined,
  TYPES.MSG_TEXT,
  TYPES.MSG_CUSTOM,
  TYPES.MSG_IMAGE,
  TYPES.MSG_AUDIO,
  TYPES.MSG_VIDEO,
  TYPES.MSG_FILE,
  TYPES.MSG_LOCATION,
  TYPES.MSG_FACE,
  TYPES.MSG_GRP_TIP,
  TYPES.MSG_MERGER,
];

const ALL = [...NUMBERED, TYPES.MSG_GRP_SYS_NOTICE];

/** Some services say "video" where others say "video file". */
const lettersOf = (name: string) =>
  name.replaceAll('_', '').toLowerCase().replace('videofile', 'video');

/** The type of a message in any form in which services and clients write it: "TIMTextElem", "TIM_TEXT_ELEM" or 1. */
export function readMessageType(written: unknown): MessageType | undefined {
  if (typeof written !== 'string' && typeof written !== 'number') return undefined;
  const name = lettersOf(String(written));
  return NUMBERED[Number(written)] ?? ALL.find((type) => type && lettersOf(type) === name);
}
