import { useState } from 'react';
import { useTexts } from '@/foundation/i18n/texts';
import type { MessageModel } from '@/platform/im/models';
import { ListPill } from './ListPill';

interface ToNewestProps {
  messages: readonly MessageModel[];
  onPress(): void;
}

/** The way back to the newest message, and how many have come since the user went up. */
export function ToNewest({ messages, onPress }: ToNewestProps) {
  const t = useTexts();
  const [seenUpTo] = useState(() => messages.at(-1)?.ID);
  const seen = messages.findLastIndex(({ ID }) => ID === seenUpTo);
  const unseen = seen < 0 ? 0 : messages.length - 1 - seen;
  return (
    <ListPill place="bottom" label={t('messageList.toNewest')} count={unseen} onPress={onPress} />
  );
}
