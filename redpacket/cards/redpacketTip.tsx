import type { CardKind, CardProps } from '@/chat/kinds/cards/cardKind';
import { ChatLine } from '@/chat/kinds/lines/ChatLine';
import { useTexts, type Translate } from '@/foundation/i18n/texts';
import { readRedpacketTip, type RedpacketTip } from './cardPayloads';

const FAILURES = {
  on_chain_reverted: 'assets.redpacket.tipFundFailedReverted',
  validation_failed: 'assets.redpacket.tipFundFailedValidation',
  confirm_timeout: 'assets.redpacket.tipFundFailedTimeout',
} as const;

function tipText({ tipType, claimer: name, sender, failReason }: RedpacketTip, t: Translate) {
  if (tipType === 'fund_failed') {
    return t(failReason ? FAILURES[failReason] : 'assets.redpacket.tipFundFailed');
  }
  if (tipType !== 'claim') return t('preview.redpacketNotice');
  return sender
    ? t('assets.redpacket.tipExclusiveClaimNamed', { name, sender })
    : t('assets.redpacket.tipClaim', { name });
}

function RedpacketTipLine({ card }: CardProps<RedpacketTip>) {
  return <ChatLine>{tipText(card, useTexts())}</ChatLine>;
}

export const redpacketTip: CardKind<RedpacketTip> = {
  read: readRedpacketTip,
  // How it ended stands on the card itself, and in a notice to its sender.
  placement: ({ tipType }) =>
    tipType === 'completed' || tipType === 'expired' ? 'hidden' : 'line',
  Element: RedpacketTipLine,
  preview: tipText,
  actions: () => [],
};
