import { resolveCustomElementDisplayData } from '../customPayload';
import type { ElementProps } from '../messageKind';
import { Words } from '../bubble/Words';
import type { TYPES } from '@/platform/im/constants';

/** What a card says of itself, where nothing here can draw it. */
export const CardWords = ({ message }: ElementProps<typeof TYPES.MSG_CUSTOM>) => (
  <Words message={message}>{resolveCustomElementDisplayData(message)}</Words>
);
