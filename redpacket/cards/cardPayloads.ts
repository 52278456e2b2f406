import { asIdText, type UnknownRecord } from '@/foundation/api/records';
import { readRedpacketType, type RedpacketType } from '@/foundation/api/redpackets';

/** What a chat carries of a red packet. */
export interface RedpacketCardPayload {
  redpacketId: string;
  coverText: string;
  type: RedpacketType;
  symbol: string;
  targetUserId: string;
  targetUserNickname: string;
}

const isElement = (record: UnknownRecord, name: string) =>
  String(record.elemType).toLowerCase() === name;
const firstOf = (record: UnknownRecord, ...names: string[]) =>
  asIdText(
    names.map((name) => record[name]).find((value) => value !== undefined && value !== null),
  );

export function readRedpacketCard(record: UnknownRecord): RedpacketCardPayload | null {
  const redpacketId = asIdText(record.redpacketId);
  if (!isElement(record, 'redpacket') || !redpacketId) return null;
  const targetUserId = firstOf(record, 'targetUserId', 'target_user_id');
  const type = asIdText(record.type);
  const isForOne = type !== 'average' && type !== 'lucky' && targetUserId !== '';
  return {
    redpacketId,
    coverText: asIdText(record.coverText),
    type: isForOne ? 'exclusive' : readRedpacketType(type),
    symbol: asIdText(record.symbol),
    targetUserId,
    targetUserNickname: firstOf(
      record,
      'targetUserNickname',
      'target_user_nickname',
      'targetNickname',
      'target_nickname',
    ),
  };
}

const TIPS = ['claim', 'completed', 'expired', 'fund_failed'] as const;

export interface RedpacketTip {
  tipType: (typeof TIPS)[number];
  claimer: string;
  /** Named only where the red packet was for one person. */
  sender: string;
}

export function readRedpacketTip(record: UnknownRecord): RedpacketTip | null {
  const tipType = TIPS.find((type) => type === asIdText(record.tipType).toLowerCase());
  if (!isElement(record, 'redpacket_tip') || !tipType) return null;
  if (!asIdText(record.redpacketId) && tipType !== 'fund_failed') return null;
  const claimer = asIdText(record.claimerNickname) || asIdText(record.claimerUserId);
  return { tipType, claimer, sender: asIdText(record.senderNickname) };
}

export interface RedpacketSettlement {
  redpacketId: string;
  isRefunded: boolean;
  count: number;
  claimedCount: number;
  claimedAmount: string;
  refundAmount: string;
  symbol: string;
}

export function readRedpacketSettlement(record: UnknownRecord): RedpacketSettlement | null {
  const id = asIdText(record.businessID ?? record.businessId ?? record.BusinessId);
  const [redpacketId, symbol] = [asIdText(record.redpacketId), asIdText(record.symbol)];
  const [count, claimedCount] = [Number(record.count), Number(record.claimedCount)];
  const isWhole = redpacketId && symbol && Number.isFinite(count) && Number.isFinite(claimedCount);
  if (id.toLowerCase() !== 'vorna_redpacket_settlement' || !isWhole) return null;
  return {
    redpacketId,
    isRefunded: /^(refunded|expired)$/i.test(asIdText(record.status)),
    count,
    claimedCount,
    claimedAmount: asIdText(record.claimedAmount) || '0',
    refundAmount: asIdText(record.refundAmount) || '0',
    symbol,
  };
}
