import { MUTED } from '@/local/accounts/gate';
import { Refusal } from '@/local/api/answers';
import { DECLINED } from '@/local/live/declines';
import { BLOCKED_BY_HOST } from '@/local/live/liveRooms';

const REASONS = {
  notHere: [100_004, 'You are not in this room', '你不在此直播间'],
  roomGone: [100_004, 'This live has ended', '直播已结束'],
  notYours: [100_005, 'Only the host can do this', '仅主播可操作'],
  noSeats: [100_006, 'Nobody can join on stage here just now', '当前无法连麦'],
  busy: [3, 'This host is connected with another room', '该主播正在连线中'],
  guestsHere: [100_017, 'Your guests have to leave their seats first', '请先让嘉宾下麦'],
  allLinked: [100_016, 'No more rooms can be connected', '连线的直播间已满'],
  notLinked: [100_018, 'Connect with this host first', '请先与该主播连线'],
  inBattle: [100_019, 'A battle is running already', '已在对战中'],
  seatTaken: [100_021, 'Somebody sits there', '该麦位已有人'],
  removed: [100_007, 'The host has removed you from this live', '你已被主播移出直播间'],
  private: [100_008, 'This room needs its access code', '请先输入直播间密钥'],
  silenced: [100_009, 'You are muted for now', '你已被禁言'],
  tooMuch: [100_010, 'Too much at once. Wait a moment.', '操作过于频繁，请稍后再试'],
  declined: [100_023, ...DECLINED],
  notSeated: [100_011, 'They are no longer on a seat', '该用户不在麦上'],
  muted: [100_013, ...MUTED],
  notAsked: [100_012, 'This request has ended', '该请求已失效'],
  unwelcome: [100_014, ...BLOCKED_BY_HOST],
  ownRoom: [100_022, 'You can’t give gifts to yourself', '不能给自己送礼物'],
  noSuchGift: [100_020, 'This gift is no longer there', '该礼物已下架'],
} as const satisfies Record<string, readonly [code: number, english: string, chinese: string]>;

/** Ends an operation with a code that the app knows. */
export function refuseOperation(reason: keyof typeof REASONS): never {
  const [code, ...words] = REASONS[reason];
  throw new Refusal(400, words, { code });
}
