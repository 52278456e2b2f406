import { Image } from 'expo-image';
import { useMemo, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { publishUnfolding } from '@/chat/core/unfolding';
import { openWebLink } from '@/foundation/links/openWebLink';
import { phraseText, useTexts, type Translate } from '@/foundation/i18n/texts';
import { typography } from '@/foundation/theme/tokens';
import { Tappable } from '@/foundation/ui/Tappable';
import { withEmojiCharacters } from '@/platform/im/engine/basicEmoji';
import type { TYPES } from '@/platform/im/constants';
import type { TextSegment } from '@/platform/im/models/messageModels';
import { parseJsonRecord } from '@/platform/im/customPayload';
import { useBubbleColors } from '@/chat/kinds/bubble/bubbleColors';
import { usualActions, type ElementProps, type MessageKind } from '@/chat/kinds/messageKind';
import { textPieces, type TextPiece } from './textPieces';

type TextType = typeof TYPES.MSG_TEXT;

/** A new friend's greeting was written in their language, and is shown in the reader's own. */
function greetingOf(cloudCustomData: string, t: Translate): string | undefined {
  if (!cloudCustomData.includes('vornaFriendshipGreeting')) return undefined;
  const isAccepted = parseJsonRecord(cloudCustomData)?.vornaFriendshipGreeting === 'accepted';
  return isAccepted ? t('friendGreeting.accepted') : undefined;
}

/** The same greeting where only the words of a message are known, as in the list of chats. */
const isGreeting = (text: string) =>
  (['en', 'zh'] as const).some((locale) => text === phraseText('friendGreeting.accepted', locale));

/** Longer texts are folded, so that they don't push all earlier messages out of reach. */
const MOST_LINES = 60;
const MOST_LETTERS = 4000;
const isEndless = (text: string) =>
  text.length > MOST_LETTERS || text.split('\n', MOST_LINES + 1).length > MOST_LINES;

type Drawn = TextPiece | Extract<TextSegment, { name: 'img' }>;

function TextElement({ message }: ElementProps<TextType>) {
  const t = useTexts();
  const { text: color, link } = useBubbleColors(message);
  // The row is reused for other messages, so the id is stored.
  const [unfolded, setUnfolded] = useState('');
  const isFolded = unfolded !== message.ID && isEndless(message.payload.text);
  const pieces = useMemo<Drawn[]>(() => {
    const greeting = greetingOf(message.cloudCustomData, t);
    if (greeting) return [{ text: greeting }];
    return message
      .getMessageContent()
      .text.flatMap<Drawn>((part) => (part.name === 'text' ? textPieces(part.text) : part));
  }, [message, t]);
  const words = (
    <Text numberOfLines={isFolded ? MOST_LINES : undefined} style={[styles.text, { color }]}>
      {pieces.map((piece, index) => {
        if ('src' in piece) return <Image key={index} source={piece.src} style={styles.emoji} />;
        const { text, url } = piece;
        if (!url) return text;
        return (
          <Text
            key={index}
            role="link"
            style={[styles.link, { color: link }]}
            onPress={() => void openWebLink(url)}
          >
            {text}
          </Text>
        );
      })}
    </Text>
  );
  if (!isFolded) return words;
  const unfold = () => {
    publishUnfolding();
    setUnfolded(message.ID);
  };
  return (
    <>
      {words}
      <Tappable onPress={unfold}>
        <Text style={[styles.text, styles.link, { color: link }]}>{t('message.showAll')}</Text>
      </Tappable>
    </>
  );
}

export const textKind: MessageKind<TextType> = {
  placement: 'bubble',
  Element: TextElement,
  preview: ({ payload: { text } }, t) =>
    isGreeting(text) ? t('friendGreeting.accepted') : withEmojiCharacters(text),
  actions: usualActions,
};

const styles = StyleSheet.create({
  // Towers of accents would cover the lines of others.
  text: { ...typography.large, overflow: 'hidden' },
  link: { textDecorationLine: 'underline' },
  emoji: { width: 20, height: 20 },
});
