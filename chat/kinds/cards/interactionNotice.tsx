import { useTexts } from '@/foundation/i18n/texts';
import {
  buildIxNoticeText,
  parseIxNoticePayload,
  type IxNoticePayload,
} from '../interactionNotice';
import { Words } from '../Words';
import type { CardKind, CardProps } from './cardKind';

function InteractionNotice({ card, message }: CardProps<IxNoticePayload>) {
  const t = useTexts();
  return <Words message={message}>{buildIxNoticeText(card, t)}</Words>;
}

export const interactionNotice: CardKind<IxNoticePayload> = {
  read: parseIxNoticePayload,
  isFromVornaOnly: true,
  placement: 'bubble',
  Element: InteractionNotice,
  preview: buildIxNoticeText,
};
