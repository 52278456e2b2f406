import { useTexts } from '@/foundation/i18n/texts';
import type { TYPES } from '@/platform/im/constants';
import {
  isUsableCustomDescription,
  resolveCustomElementDisplayData,
} from '@/platform/im/customPayload';
import { BubbleText } from '@/chat/kinds/bubble/BubbleText';
import type { ElementProps } from '@/chat/kinds/messageKind';

/** A card's own description, where the app can't draw the card. */
export function CardWords({ message }: ElementProps<typeof TYPES.MSG_CUSTOM>) {
  const t = useTexts();
  const words = resolveCustomElementDisplayData(message);
  return (
    <BubbleText message={message}>
      {isUsableCustomDescription(words) ? words : t('chat.customMessage')}
    </BubbleText>
  );
}
