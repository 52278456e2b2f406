import { queryOptions } from '@tanstack/react-query';
import { accessToken } from '@/foundation/session/accessToken';
import { apiError, ApiError } from './apiError';
import { appHeaders, appJsonHeaders } from './headers';
import { asFilledText, asIdText, type UnknownRecord } from './records';
import { dataOf, payloadOf, sendJson, withinTime } from './transport';
import { recordsOf } from './wallet';
import { asAmount } from './walletTokens';

const FAILED = 'assets.redpacket.errorGeneric';
const PATIENCE_MS = 15_000;
const FRESH_MS = 15_000;
const SETTLING_MS = 1500;

export type RedpacketType = 'lucky' | 'average' | 'exclusive';
export type RedpacketChat = 'group' | 'c2c';

const snakeCase = (name: string) => name.replace(/[A-Z]/g, (letter) => `_${letter.toLowerCase()}`);
/** The service writes its names in either style, and some in several words: the first that is filled counts. */
const text = (record: UnknownRecord, ...names: string[]): string =>
  names
    .flatMap((name) => [record[name], record[snakeCase(name)]])
    .map(asIdText)
    .find(Boolean) ?? '';
const count = (record: UnknownRecord, name: string) => Number(text(record, name)) || 0;

export const readRedpacketType = (value: unknown): RedpacketType =>
  value === 'average' || value === 'exclusive' ? value : 'lucky';

async function ask(path: string, body?: object, patienceMs = PATIENCE_MS): Promise<UnknownRecord> {
  const token = accessToken();
  const options = body
    ? { method: 'POST' as const, body, headers: appJsonHeaders(token) }
    : { headers: appHeaders(token) };
  return withinTime(patienceMs, 'Network request timed out', async (signal) => {
    const answer = await sendJson(`/api/redpacket/${path}`, { ...options, signal });
    // A failing code is a failure whether or not the answer has data; a good answer may come without "data".
    dataOf(answer, FAILED);
    return payloadOf(answer);
  });
}

export interface RedpacketOrder {
  from: string;
  chainId: string;
  tokenAddress: string;
  /** Decimal text in units of the token. */
  amount: string;
  count: number;
  type: RedpacketType;
  chatId: string;
  chatType: RedpacketChat;
  coverText: string;
  decimals?: number;
  /** Of an exclusive one: the numeric account id. */
  targetUserId?: string;
  targetUserNickname?: string;
}

/** What has to be paid before the red packet goes out. */
export interface RedpacketQuote {
  order: RedpacketOrder;
  redpacketId: string;
  platformAddress: string;
  totalAmount: string;
  gasDeposit: string;
  fundAmount: string;
  /** In the smallest unit. */
  fundAmountWei: string;
  chainId: string;
  symbol: string;
}

export async function createRedpacket(order: RedpacketOrder): Promise<RedpacketQuote> {
  const answer = await ask('create', order);
  const totalAmount = text(answer, 'totalAmount');
  const quote = {
    order,
    redpacketId: text(answer, 'redpacketId'),
    platformAddress: text(answer, 'platformAddress'),
    totalAmount,
    gasDeposit: text(answer, 'gasDeposit') || '0',
    fundAmount: text(answer, 'fundAmount') || totalAmount,
    fundAmountWei: text(answer, 'fundAmountWei'),
    chainId: text(answer, 'chainId'),
    symbol: text(answer, 'symbol'),
  };
  // Nobody may pay by a quote that leaves out where to, or how much.
  const { redpacketId, platformAddress, fundAmountWei } = quote;
  if (!redpacketId || !platformAddress || !/^[1-9]\d*$/.test(fundAmountWei)) {
    throw apiError(-1, 'assets.redpacket.invalidQuote');
  }
  return quote;
}

export type FundStatus = 'pending' | 'funded' | 'completed';

/** Reports the payment. The same one may be reported again: it counts once. */
export async function fundRedpacket(
  redpacketId: string,
  payment: { from: string; signedTx?: string; txHash?: string },
  patienceMs?: number,
): Promise<FundStatus> {
  const answer = await ask(`${encodeURIComponent(redpacketId)}/fund`, payment, patienceMs);
  const status = text(answer, 'status').toLowerCase();
  if (status === 'failed') throw apiError(422, FAILED);
  return status === 'funded' || status === 'completed' ? status : 'pending';
}

const RETRIED = /receipt|pending|broadcast|timeout/i;

/** Whether a report was refused for good; everything else is worth another try. */
export function isFinalRefusal(error: unknown): boolean {
  if (!(error instanceof ApiError) || error.reason === 'accountDenied') return false;
  const { code, message } = error;
  if (code < 400 || [401, 408, 429].includes(code) || (code >= 500 && code < 600)) return false;
  return !(code === 400 && RETRIED.test(message));
}

export type ClaimStatus = 'success' | 'pending' | 'failed';
const readClaimStatus = (value: unknown): ClaimStatus =>
  value === 'success' || value === 'failed' ? value : 'pending';

/** The share that I have taken out of it. */
export async function claimRedpacket(redpacketId: string, from: string | undefined) {
  const answer = await ask(`${encodeURIComponent(redpacketId)}/claim`, { from });
  return {
    status: readClaimStatus(answer.status),
    amount: text(answer, 'amount'),
    symbol: text(answer, 'symbol'),
  };
}

export interface RedpacketClaim {
  claimId: string;
  userId: string;
  nickname: string;
  amount: string;
  status: ClaimStatus;
  claimedAt: string;
}

export interface Redpacket {
  redpacketId: string;
  /** "created" until it is paid for, then "funded", "completed", "expired" and "refunded"; or "failed". */
  status: string;
  type: RedpacketType;
  symbol: string;
  totalAmount: string;
  /** Of an equal split, where the service says it. */
  perAmount: string;
  createdAt: string;
  count: number;
  claimedCount: number;
  coverText: string;
  creatorId: string;
  creatorNickname: string;
  chatType: RedpacketChat | null;
  targetUserId: string;
  targetUserNickname: string;
  refundAmount: string;
  /** Milliseconds; 0 when unknown. */
  expiresAt: number;
  claims: RedpacketClaim[];
}

const CLAIMER_NAMES = ['nickname', 'nickName', 'displayName', 'userName', 'claimerNickname'];

function readClaim(record: UnknownRecord): RedpacketClaim[] {
  const claim = {
    claimId: text(record, 'claimId'),
    userId: text(record, 'userId'),
    nickname: text(record, ...CLAIMER_NAMES),
    amount: asAmount(record.amount) ?? '',
    status: readClaimStatus(record.status),
    claimedAt: text(record, 'claimedAt'),
  };
  return claim.claimId && claim.userId ? [claim] : [];
}

function readChatType(record: UnknownRecord): RedpacketChat | null {
  const chatType = text(record, 'chatType').toLowerCase();
  return chatType === 'group' || chatType === 'c2c' ? chatType : null;
}

export function readRedpacket(record: UnknownRecord): Redpacket {
  return {
    redpacketId: text(record, 'redpacketId'),
    status: asFilledText(record.status) ?? 'funded',
    type: readRedpacketType(record.type),
    symbol: text(record, 'symbol'),
    totalAmount: text(record, 'totalAmount'),
    perAmount: text(record, 'perAmount'),
    createdAt: text(record, 'createdAt'),
    count: count(record, 'count'),
    claimedCount: count(record, 'claimedCount'),
    coverText: text(record, 'coverText'),
    creatorId: text(record, 'creatorId'),
    creatorNickname: text(record, 'creatorNickname', 'creatorNick'),
    chatType: readChatType(record),
    targetUserId: text(record, 'targetUserId'),
    targetUserNickname: text(record, 'targetUserNickname', 'targetNickname'),
    refundAmount: text(record, 'refundAmount'),
    expiresAt: Date.parse(text(record, 'expiresAt')) || 0,
    claims: recordsOf(record.claims).flatMap(readClaim),
  };
}

const isSettling = (packet: Redpacket | undefined) =>
  packet?.status === 'expired' || !!packet?.claims.some(({ status }) => status === 'pending');
const isOver = (packet: Redpacket | undefined) =>
  !!packet && ['completed', 'refunded'].includes(packet.status) && !isSettling(packet);

/** One red packet. What is over never changes again; what is being paid out is followed to its end. */
export const redpacketQuery = (redpacketId: string) =>
  queryOptions({
    queryKey: ['redpacket', redpacketId],
    queryFn: async () => readRedpacket(await ask(encodeURIComponent(redpacketId))),
    staleTime: ({ state }) => (isOver(state.data) ? Infinity : FRESH_MS),
    refetchInterval: ({ state }) => (isSettling(state.data) ? SETTLING_MS : false),
  });

/** Many at once, each with the reader's own claim only; what is not for their eyes is left out. */
export async function readRedpackets(redpacketIds: readonly string[]): Promise<Redpacket[]> {
  const ids = redpacketIds.map(encodeURIComponent).join();
  return recordsOf((await ask(`states?ids=${ids}`)).items).map(readRedpacket);
}

export type HistoryRole = 'all' | 'sent' | 'received';

export interface RedpacketHistoryItem {
  redpacketId: string;
  role: 'sent' | 'received';
  type: RedpacketType;
  status: string;
  symbol: string;
  totalAmount: string;
  /** What I got, of one that I have opened. */
  amount: string;
  createdAt: string;
  chatType: RedpacketChat | null;
  targetUserNickname: string;
}

function readHistoryItem(record: UnknownRecord): RedpacketHistoryItem[] {
  const redpacketId = text(record, 'redpacketId');
  const role = text(record, 'role');
  if (!redpacketId || (role !== 'sent' && role !== 'received')) return [];
  const amount = text(record, 'amount');
  return [
    {
      redpacketId,
      role,
      type: readRedpacketType(record.type),
      status: asFilledText(record.status) ?? 'funded',
      symbol: text(record, 'symbol'),
      totalAmount: text(record, 'totalAmount') || amount,
      amount,
      createdAt: text(record, 'createdAt', 'eventAt'),
      chatType: readChatType(record),
      targetUserNickname: text(record, 'targetUserNickname', 'targetNickname'),
    },
  ];
}

const HISTORY_PAGE = 50;

/** The newest red packets that I gave or opened. */
export const redpacketHistoryQuery = (role: HistoryRole) =>
  queryOptions({
    queryKey: ['redpacket', 'history', role],
    queryFn: async () => {
      const answer = await ask(`history?role=${role}&page=1&pageSize=${HISTORY_PAGE}`);
      return recordsOf(answer.items).flatMap(readHistoryItem);
    },
    staleTime: 0,
  });
