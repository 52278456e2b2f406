import { useTexts } from '@/foundation/i18n/texts';
import type { TYPES } from '@/platform/im/constants';
import {
  usualActions,
  type ElementProps,
  type MessageAction,
  type MessageKind,
} from '../messageKind';
import { Words } from '../Words';

type VoiceType = typeof TYPES.MSG_AUDIO;

function VoiceMessage({ message }: ElementProps<VoiceType>) {
  const t = useTexts();
  return (
    <Words
      message={message}
    >{`${t('preview.voice')} ${message.getMessageContent().second}″`}</Words>
  );
}

const RECEIVED: readonly MessageAction[] = [...usualActions(), 'audioToText'];

export const voiceKind: MessageKind<VoiceType> = {
  placement: 'bubble',
  Element: VoiceMessage,
  preview: (_message, t) => t('preview.voice'),
  actions: ({ flow }) => (flow === 'out' ? usualActions() : RECEIVED),
};
