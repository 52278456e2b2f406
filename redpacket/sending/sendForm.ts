/*
 * Holds the values of the red packet form and the rules that decide whether it can be sent.
 * parseRedpacketCount settles the number of shares, and canSubmitRedpacket joins that with the
 * checks of token, amount and recipient.
 */
import type { RedpacketType } from '@/foundation/api/redpackets';
import type { ChatPaymentToken } from '@/foundation/api/wallet/tokens';
import type { PlainTextKey } from '@/foundation/i18n/texts';
import type { GroupMemberOption } from '@/social/groups/members/groupMemberOptions';
import { validateAmount } from '@/wallet/screens/paying/amount';

const MOST_SHARES = 100;

/** The values that the user has entered. */
export interface RedpacketDraft {
  type: RedpacketType;
  amount: string;
  count: string;
  cover: string;
  recipient?: GroupMemberOption;
}

export interface RedpacketForm extends RedpacketDraft {
  isGroup: boolean;
  token?: ChatPaymentToken;
  /** With the sender; undefined until it is known. */
  memberCount?: number;
}

export const emptyDraft = (isGroup: boolean): RedpacketDraft => ({
  type: isGroup ? 'lucky' : 'average',
  amount: '',
  count: '',
  cover: '',
});

/** Only the digits at the beginning. */
export const normalizeRedpacketCountInput = (text: string): string => /^\d*/.exec(text)?.[0] ?? '';

/**
 * Outside a group, and for the exclusive type, there is one share, so no count is asked for.
 */
export const hasCount = ({ isGroup, type }: RedpacketForm) => isGroup && type !== 'exclusive';

/** Undefined where the number typed can't be one of shares. */
export function parseRedpacketCount(form: RedpacketForm): number | undefined {
  if (!hasCount(form)) return 1;
  // An empty field becomes 0 and is refused. With 12 members, 12 passes and 13 does not; with 300
  // or an unknown number the limit is 100.
  const count = Number(form.count);
  const most = Math.min(MOST_SHARES, form.memberCount ?? MOST_SHARES);
  return Number.isSafeInteger(count) && count >= 1 && count <= most ? count : undefined;
}

export function canSubmitRedpacket(form: RedpacketForm): boolean {
  const { token, amount, type, recipient } = form;
  // Only the exclusive type needs a recipient, and an id of blanks does not count.
  const isFor = type !== 'exclusive' || !!recipient?.userId.trim();
  return (
    !!token &&
    validateAmount(amount, token) === undefined &&
    parseRedpacketCount(form) !== undefined &&
    isFor
  );
}

export const TYPE_NAMES: Record<RedpacketType, PlainTextKey> = {
  lucky: 'assets.redpacket.typeLucky',
  average: 'assets.redpacket.typeAverage',
  exclusive: 'assets.redpacket.typeExclusive',
};
