import type { CardKind, CardProps } from '@/chat/kinds/cards/cardKind';
import { ChatLine } from '@/chat/kinds/lines/ChatLine';
import { useTexts, type Translate } from '@/foundation/i18n/texts';
import { readRedpacketTip, type RedpacketTip } from './cardPayloads';

function tipText({ tipType, claimer: name, sender }: RedpacketTip, t: Translate): string {
  if (tipType === 'fund_failed') return t('assets.redpacket.tipFundFailed');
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
