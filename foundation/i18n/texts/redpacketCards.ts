import type { TextTable } from './table';

/** Red packets in chats. */
export const redpacketCardTexts = {
  'assets.redpacket.cardFooter': ['Vorna Red Packet', 'Vorna 红包'],
  'assets.redpacket.cardConfirming': ['Confirming on-chain', '链上确认中'],
  'assets.redpacket.cardSyncing': ['Confirmed, syncing packet', '已确认，红包同步中'],
  'assets.redpacket.cardClaimPending': ['Arriving…', '红包到账中'],
  'assets.redpacket.claimed': ['Claimed', '已领取'],
  'assets.redpacket.cardSubtitleView': ['View red packet', '查看红包'],
  'assets.redpacket.cardTapToClaim': ['Tap to claim', '点击领取'],
  'assets.redpacket.cardBystanderEmpty': ['All claimed', '红包已被领完'],
  'assets.redpacket.cardC2cCompletedSender': ['Claimed by your friend', '已被领取'],
  'assets.redpacket.cardExpired': ['Expired', '红包已过期'],
  'assets.redpacket.cardSenderExpired': [
    'Expired; {{refund}} {{symbol}} refunded',
    '已过期，{{refund}} {{symbol}} 已退回',
  ],
  'assets.redpacket.cardC2cExpiredToast': [
    'This red packet was open for 24 hours only',
    '红包已超过 24 小时',
  ],
  'assets.redpacket.claimArrivedToast': ['Red packet received', '红包已到账'],
  'assets.redpacket.claimFailed': ['Claim failed, tap to retry', '领取失败，请重试'],

  // For one member of a group.
  'assets.redpacket.exclusiveSomebody': ['the chosen member', '指定成员'],
  'assets.redpacket.exclusiveSenderFallback': ['Somebody', '对方'],
  'assets.redpacket.exclusiveBubbleCaptionNamed': [
    'Exclusive red packet for {{name}}',
    '给 {{name}} 的专属红包',
  ],
  'assets.redpacket.exclusiveBystanderHint': ['Only {{name}} can claim', '仅 {{name}} 可领'],
  'assets.redpacket.exclusiveToastBlocked': [
    'This exclusive red packet is for {{name}} only',
    '这是发给 {{name}} 的专属红包，你不能领取',
  ],
  'assets.redpacket.exclusiveSenderClaimedNamed': [
    '{{name}} claimed your exclusive red packet',
    '{{name}} 已领取你的专属红包',
  ],
  'assets.redpacket.exclusiveOtherClaimedNamed': [
    "{{name}} claimed {{sender}}'s exclusive red packet",
    '{{name}} 已领取 {{sender}} 的专属红包',
  ],
  'assets.redpacket.exclusiveSenderExpiredNamed': [
    'Exclusive red packet to {{name}} expired',
    '发给 {{name}} 的专属红包已过期',
  ],
  'assets.redpacket.exclusiveRecipientExpired': ['Exclusive red packet expired', '专属红包已过期'],
  'assets.redpacket.exclusiveOtherExpired': [
    "{{sender}}'s exclusive red packet expired",
    '{{sender}} 的专属红包已过期',
  ],

  // Lines between the messages.
  'assets.redpacket.tipClaim': ['{{name}} opened a red packet', '{{name}} 领取了红包'],
  'assets.redpacket.tipClaimOwn': ['You opened a red packet', '你领取了红包'],
  'assets.redpacket.tipExclusiveClaim': [
    '{{name}} opened an exclusive red packet',
    '{{name}} 领取了专属红包',
  ],
  'assets.redpacket.tipExclusiveClaimNamed': [
    "{{name}} opened {{sender}}'s exclusive red packet",
    '{{name}} 领取了 {{sender}} 的专属红包',
  ],
  'assets.redpacket.tipExpired': [
    'Expired; {{amount}} {{symbol}} refunded',
    '红包已过期，剩余 {{amount}} {{symbol}} 已退回',
  ],
  'assets.redpacket.tipFundFailed': [
    'Red packet payment failed. Please send again.',
    '红包支付失败，请重新发送',
  ],
  'assets.redpacket.tipFundFailedReverted': [
    'Red packet payment failed on-chain. Please send again.',
    '红包支付链上失败，请重新发送',
  ],
  'assets.redpacket.tipFundFailedValidation': [
    'The red packet payment was not accepted. Please send again.',
    '红包入金未通过校验，请重新发送',
  ],
  'assets.redpacket.tipFundFailedTimeout': [
    'The red packet was not confirmed in time. Check your wallet or send again.',
    '红包确认超时，请检查钱包或重新发送',
  ],

  // The notice to the sender at the end.
  'assets.redpacket.settlementExpiredTitle': ['Your red packet has expired', '你的红包已过期'],
  'assets.redpacket.settlementCompletedTitle': [
    'Your red packet was fully claimed',
    '你的红包已被领完',
  ],
  'assets.redpacket.settlementSummaryRefunded': [
    '{{claimedCount}}/{{count}} claimed ({{claimedAmount}} {{symbol}}); remaining {{refundAmount}} {{symbol}} returned to your wallet',
    '{{claimedCount}}/{{count}} 份已领（{{claimedAmount}} {{symbol}}），剩余 {{refundAmount}} {{symbol}} 已退回钱包',
  ],
  'assets.redpacket.settlementSummaryCompleted': [
    '{{claimedCount}} of {{count}} claimed, {{claimedAmount}} {{symbol}} in total (total {{totalAmount}} {{symbol}})',
    '共 {{count}} 份，{{claimedCount}} 份已领，合计 {{claimedAmount}} {{symbol}}（总额 {{totalAmount}} {{symbol}}）',
  ],
  'assets.redpacket.settlementFooter': ['View claim details', '查看领取详情'],
} as const satisfies TextTable;
