import { useTexts } from '@/foundation/i18n/texts';
import type { TYPES } from '@/platform/im/constants';
import { usualActions, type ElementProps, type MessageKind } from '../messageKind';
import { Words } from '../Words';

type LocationType = typeof TYPES.MSG_LOCATION;

function LocationMessage({ message }: ElementProps<LocationType>) {
  const t = useTexts();
  return <Words message={message}>{t('preview.location')}</Words>;
}

export const locationKind: MessageKind<LocationType> = {
  placement: 'bubble',
  Element: LocationMessage,
  preview: (_message, t) => t('preview.location'),
  actions: usualActions,
};
