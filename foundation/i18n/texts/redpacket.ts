/*
 * Supplies the English and Chinese wording for a red packet from start to end: filling it in,
 * paying, opening, looking at the shares, the history and the errors. The groups follow that
 * order, and the same moment can have different wording in different groups, for example
 * claimSettlingHint as a full sentence while opening and claimSettlingShort as a brief mark on the
 * page of shares. The keys share the prefix assets.redpacket, but assets alone does not identify
 * this table, since messageKindsTexts has keys that begin with it too. Values such as amounts,
 * names and times are left as placeholders in double braces.
 */
import type { TextTable } from './table';

/**
 * Equal Chinese does not make two keys duplicates: typeAverage and typePlain share it but read
 * "Equal split" and "Red packet" in English. The exclusiveModal texts are chosen by reader
 * (sender, recipient or another member) and by state (pending, claimed or expired). In
 * exclusiveModalOtherClaimedNamed, {{name}} is who claimed and {{sender}} who paid, so exchanging
 * them reverses the meaning. Processing, recovering and refused are separate payment outcomes: the
 * first two say that no action is needed, the last says that the payment failed and quotes the
 * transaction. With a perAmount of 2 and a count of 5, detailAverageFormat reads "Fixed shares · 2
 * × 5".
 */
export const redpacketTexts = {
  // Filling one.
  'assets.redpacket.sendTitle': ['Red packet', '发红包'],
  'assets.redpacket.tokenLabel': ['Token', '代币'],
  'assets.redpacket.typeLabel': ['Type', '红包类型'],
  'assets.redpacket.typeLucky': ['Lucky draw', '拼手气'],
  'assets.redpacket.typeLuckyPacket': ['Lucky red packet', '拼手气红包'],
  'assets.redpacket.typeAverage': ['Equal split', '普通红包'],
  'assets.redpacket.typePlain': ['Red packet', '普通红包'],
  'assets.redpacket.typeExclusive': ['Exclusive', '专属红包'],
  'assets.redpacket.amountLabel': ['Total amount', '总金额'],
  'assets.redpacket.countLabel': ['Quantity', '红包个数'],
  'assets.redpacket.countPlaceholder': ['Enter quantity', '填写红包个数'],
  'assets.redpacket.countMemberHint': [
    'This group has {{count}} members. Quantity cannot exceed member count.',
    '本群 {{count}} 人，红包个数不可超过群人数',
  ],
  'assets.redpacket.targetUserLabel': ['Send to', '发给谁'],
  'assets.redpacket.pickRecipientHint': ['Choose a group member', '选择群成员'],
  'assets.redpacket.pickRecipientTitle': ['Choose recipient', '选择领取人'],
  'assets.redpacket.pickRecipientSearch': ['Search members', '搜索群成员'],
  'assets.redpacket.pickRecipientEmpty': ['No members available', '暂无可选成员'],
  'assets.redpacket.coverLabel': ['Message', '祝福语'],
  'assets.redpacket.coverDefault': ['Best wishes', '恭喜发财'],
  'assets.redpacket.sendConfirm': ['Send', '塞钱进红包'],
  'assets.redpacket.walletBalanceInsufficient': ['Insufficient wallet balance', '钱包金额不够'],
  'assets.redpacket.insufficientFundBalance': [
    'Insufficient balance for red packet and service fee',
    '余额不足，无法支付红包及服务费',
  ],
  'assets.redpacket.pickToken': ['Select token', '选择红包代币'],

  'assets.redpacket.sendNeedsWallet': [
    'Red packets are filled from your wallet',
    '红包里的钱来自你的钱包',
  ],

  // Paying for it.
  'assets.redpacket.confirmTitle': ['Confirm payment', '确认支付'],
  'assets.redpacket.principalLabel': ['Red packet amount', '红包金额'],
  'assets.redpacket.gasDepositLabel': ['Service fee', '服务费'],
  'assets.redpacket.gasDepositHint': [
    'Covers claim gas for recipients; unused fee refunded if expired',
    '代付好友Gas，未领完过期可退剩余',
  ],
  'assets.redpacket.fundAmountLabel': ['Total due', '需支付'],
  'assets.redpacket.paymentEstimatedFee': ['Estimated fee: {{fee}}', '预估手续费：{{fee}}'],
  'assets.redpacket.paymentAvailableBalance': [
    'Available balance: {{balance}}',
    '可用余额：{{balance}}',
  ],
  'assets.redpacket.insufficientBalance': ['Insufficient balance', '余额不足'],
  'assets.redpacket.payTotalLabel': ['Pay {{amount}}', '支付 {{amount}}'],
  'assets.redpacket.paymentPreparing': ['Preparing transaction…', '正在准备交易…'],
  'assets.redpacket.paymentSigning': ['Restoring wallet and signing…', '正在恢复钱包并签名…'],
  'assets.redpacket.paymentFunding': [
    'Submitting red packet; chain confirmation can take a few seconds…',
    '正在提交红包，链上确认通常需要数秒…',
  ],
  'assets.redpacket.invalidQuote': [
    'Invalid red packet quote. Please try again.',
    '红包报价无效，请返回重试',
  ],
  'assets.redpacket.fundSent': ['Red packet sent', '红包已发出'],
  'assets.redpacket.fundProcessingTitle': ['Transaction in progress', '交易处理中'],
  'assets.redpacket.fundProcessingMessage': [
    'Your red packet has been accepted and is waiting for on-chain confirmation (about 1–3 minutes). Once confirmed, it will be sent automatically and notified in the chat. No further action is needed—you can leave anytime.',
    '红包已受理，正在等待链上确认(约需1~3分钟)。确认成功后，系统将自动发送红包并在会话中推送通知，无需任何操作。您可放心离开，我们会自动完成后续处理。',
  ],
  'assets.redpacket.fundRecoveringMessage': [
    'Your red packet is signed and is being submitted in the background due to network issues. On-chain confirmation takes about 1–3 minutes. Once confirmed, it will appear in the chat automatically—you can leave anytime.',
    '红包已签名，网络不稳定正在后台提交；链上确认约需1~3分钟。确认成功后将自动发送红包并在会话中推送，无需操作，可放心离开。',
  ],
  'assets.redpacket.fundProcessingAck': ['Got it', '我知道了'],
  // In place of an amount.
  'assets.redpacket.unnotedAmount': ['a red packet', '红包'],
  'assets.redpacket.fundRefusedTitle': ['Red packet not sent', '红包未发出'],
  'assets.redpacket.fundRefusedMessage': [
    'The payment of {{amount}} was not accepted. If the money has left your wallet, it comes back by itself. The transaction: {{hash}}',
    '{{amount}} 的付款未被接受。若款项已从钱包转出，将自动退回。交易：{{hash}}',
  ],

  // Opening one.
  'assets.redpacket.senderPacketTitleVerbose': [
    '{{name}} sent a red packet',
    '{{name}} 发了一个红包',
  ],
  'assets.redpacket.claimOpen': ['Open', '开'],
  'assets.redpacket.claimPending': ['Claiming…', '领取中…'],
  'assets.redpacket.claimedSavedToWallet': ['Saved to your wallet', '已存入你的钱包'],
  'assets.redpacket.claimSettlingHint': [
    'Tokens arriving — you can close and check your wallet',
    '代币到账中，可先关闭后在钱包查看',
  ],
  'assets.redpacket.claimNeedsWallet': [
    'Add a wallet first: your share goes there',
    '请先添加钱包，红包会存入其中',
  ],
  'assets.redpacket.detailTitle': ['Claim details', '领取详情'],
  'assets.redpacket.senderViewHint': [
    'You sent this red packet. View claim details below.',
    '你发出的红包，可查看领取详情',
  ],
  'assets.redpacket.exclusiveModalSenderPendingNamed': [
    'You sent an exclusive red packet to {{name}}',
    '你给 {{name}} 发了专属红包',
  ],
  'assets.redpacket.exclusiveModalSenderClaimedNamed': [
    'Your exclusive red packet to {{name}} was claimed',
    '你给 {{name}} 的专属红包已被领取',
  ],
  'assets.redpacket.exclusiveModalSenderExpiredNamed': [
    'Exclusive red packet to {{name}} expired; unclaimed amount refunded',
    '发给 {{name}} 的专属红包已过期，未领金额已退回',
  ],
  'assets.redpacket.exclusiveModalRecipientExpired': [
    'This exclusive red packet has expired',
    '专属红包已过期',
  ],
  'assets.redpacket.exclusiveModalOtherPendingNamed': [
    'Only {{name}} can claim',
    '仅 {{name}} 可以领取',
  ],
  'assets.redpacket.exclusiveModalOtherClaimedNamed': [
    "{{name}} claimed {{sender}}'s exclusive red packet",
    '{{name}} 领取了 {{sender}} 的专属红包',
  ],
  'assets.redpacket.exclusiveModalOtherExpired': [
    "{{sender}}'s exclusive red packet expired",
    '{{sender}} 的专属红包已过期',
  ],

  // The page of shares.
  'assets.redpacket.detailPageTitle': ['Claim details', '领取详情'],
  // In place of a name, which may be the reader's own.
  'assets.redpacket.senderLabel': ['Sender', '发送人'],
  'assets.redpacket.senderPacketTitle': ["{{name}}'s red packet", '{{name}} 的红包'],
  'assets.redpacket.claimSuccess': ['Credited to wallet', '已存入钱包'],
  'assets.redpacket.claimSettlingShort': ['Arriving…', '到账中'],
  'assets.redpacket.detailClaimedCount': ['{{count}} claimed', '已领取 {{count}} 份'],
  'assets.redpacket.detailPendingCount': ['{{count}} arriving', '到账中 {{count}} 人'],
  'assets.redpacket.claimedAtTime': ['Claimed at {{time}}', '{{time}} 领取'],
  'assets.redpacket.grabbedInSeconds': [
    '{{count}} red packets, gone in {{seconds}}s',
    '{{count}} 个红包，{{seconds}} 秒被抢光',
  ],
  'assets.redpacket.grabbedInMinutes': [
    '{{count}} red packets, gone in {{minutes}} min',
    '{{count}} 个红包，{{minutes}} 分钟被抢光',
  ],
  'assets.redpacket.detailAverageFormat': [
    'Fixed shares · {{perAmount}} × {{count}}',
    '普通红包 · {{perAmount}} × {{count}} 个',
  ],
  'assets.redpacket.cardSenderLuckyCompleted': ['Best luck: {{name}}', '手气最佳的是 {{name}}'],
  'assets.redpacket.exclusiveDetailBlocked': [
    'This exclusive red packet has expired and nobody opened it',
    '专属红包已过期且无人领取，无法查看详情',
  ],
  'assets.redpacket.detailRefund': [
    '{{amount}} {{symbol}} refunded (unclaimed remainder)',
    '剩余 {{amount}} {{symbol}} 已退回',
  ],
  'assets.redpacket.detailListTitle': ['Claims', '领取列表'],
  'assets.redpacket.detailNobody': ['Nobody has opened it', '无人领取'],
  'assets.redpacket.bestLuckBadge': ['Best luck', '手气最佳'],

  // The history.
  'assets.redpacket.historyTitle': ['Red packet history', '红包记录'],
  'assets.redpacket.historyAll': ['All', '全部'],
  'assets.redpacket.historySent': ['Sent', '发出'],
  'assets.redpacket.historyReceived': ['Received', '收到'],
  'assets.redpacket.historyEmpty': ['No red packets yet', '暂无记录'],
  'assets.redpacket.historyChatGroup': ['Group chat', '群聊'],
  'assets.redpacket.historyChatC2c': ['Private chat', '单聊'],
  'assets.redpacket.historyExclusiveTo': ['To {{name}}', '给 {{name}}'],
  'assets.redpacket.historyStatusCreated': ['Created', '已创建'],
  'assets.redpacket.historyStatusFunded': ['Funded', '已到账'],
  'assets.redpacket.historyStatusCompleted': ['Completed', '已领完'],
  'assets.redpacket.historyStatusExpired': ['Expired', '已过期'],
  'assets.redpacket.historyStatusRefunded': ['Refunded', '已退回'],
  'assets.redpacket.historyStatusFailed': ['Payment failed', '支付失败'],

  // Why it did not work.
  'assets.redpacket.errorGeneric': ['Operation failed, please retry', '操作失败，请重试'],
  'assets.redpacket.errorUnauthorized': ['Please sign in again', '请重新登录'],
  'assets.redpacket.errorRateLimited': [
    'Too many requests, please try again later',
    '操作过于频繁，请稍后再试',
  ],
  'assets.redpacket.errorUnavailable': [
    'Service unavailable, try again later',
    '服务暂不可用，请稍后再试',
  ],
  'assets.redpacket.errorNotFound': ['Red packet not found', '红包不存在或已失效'],
  'assets.redpacket.errorAlreadyClaimed': [
    'You already claimed this red packet',
    '你已经领过这个红包了',
  ],
  'assets.redpacket.errorGone': [
    'Too late — all claimed or expired',
    '手慢了，红包已被领完或已过期',
  ],
  'assets.redpacket.errorForbidden': ['You cannot claim this red packet', '无法领取该红包'],
  'assets.redpacket.errorGasNotConfigured': [
    'Red packets are not supported on this chain',
    '该链暂不支持发红包',
  ],
} as const satisfies TextTable;
