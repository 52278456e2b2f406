import { Text } from 'react-native';
import { wordsOfMessage } from '@/chat/kinds/kindTable';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { TYPES } from '@/platform/im/constants';
import type { IMMessage } from '@/platform/im/models/messages';
import { matchedText } from './matchedText';

/** The text of a found message, with the search word highlighted. */
export function FoundWords({ message, word }: { message: IMMessage; word: string }) {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const [before, match, after] = matchedText(
    (message.type === TYPES.MSG_FILE && message.payload.fileName) ||
      wordsOfMessage(message, t) ||
      t('forward.message'),
    word,
  );
  return (
    <>
      {before}
      <Text style={{ color: v9.brandDeep }}>{match}</Text>
      {after}
    </>
  );
}
