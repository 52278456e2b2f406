import { useTexts } from '@/foundation/i18n/texts';
import type { TYPES } from '@/platform/im/constants';
import { usualActions, type ElementProps, type MessageKind } from '../messageKind';
import { Words } from '../Words';

type HistoryType = typeof TYPES.MSG_MERGER;

function HistoryMessage({ message }: ElementProps<HistoryType>) {
  const t = useTexts();
  return <Words message={message}>{t('preview.history')}</Words>;
}

export const historyKind: MessageKind<HistoryType> = {
  placement: 'bubble',
  Element: HistoryMessage,
  preview: (_message, t) => t('preview.history'),
  actions: usualActions,
};
