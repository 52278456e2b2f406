import { useTexts } from '@/foundation/i18n/texts';
import type { TYPES } from '@/platform/im/constants';
import {
  isUsableCustomDescription,
  resolveCustomElementDisplayData,
} from '@/platform/im/customPayload';
import { Words } from '../bubble/Words';
import type { ElementProps } from '../messageKind';

/** What a card says of itself, where nothing here can draw it. */
export function CardWords({ message }: ElementProps<typeof TYPES.MSG_CUSTOM>) {
  const t = useTexts();
  const words = resolveCustomElementDisplayData(message);
  return (
    <Words message={message}>
      {isUsableCustomDescription(words) ? words : t('chat.customMessage')}
    </Words>
  );
}
