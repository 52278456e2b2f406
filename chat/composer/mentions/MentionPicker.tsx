/*
 * Shows the people who can be mentioned and writes the chosen names into the composer. Whether the
 * list is open follows from the composer's text: it needs a mention query that wasn't closed at
 * this very text, or a selection of several people that still matches the field. A single choice
 * goes through the composer's mention method, while a selection of several rebuilds text and
 * mentions on each tap. Choosing the AI assistant leaves the chat with the remaining text as its
 * prompt. Member pages of a group are loaded as the list needs them.
 */
import { useEffect, useEffectEvent, useLayoutEffect, useState } from 'react';
import { FlatList, Pressable, StyleSheet, Text, View } from 'react-native';
import { useChatContext } from '@/chat/core/ChatContext';
import { useEngineData } from '@/foundation/chat/useEngineData';
import { navigateToAiAssistant } from '@/chat/core/navigateToAiAssistant';
import { useStore } from '@/foundation/flow/store';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { Tappable } from '@/foundation/ui/Tappable';
import { UserRow } from '@/foundation/ui/people/UserRow';
import { closeOnBack } from '@/platform/device/panels';
import { StoreName } from '@/platform/im/constants';
import { TUIChatEngine, TUIGroupService } from '@/platform/im/engine';
import { peerOf } from '@/platform/im/conversationIds';
import { isAiMentionUserId } from './aiMention';
import type { Composer } from '@/chat/composer/composer';
import { composerOf } from '@/chat/composer/composers';
import { KEEPS_FOCUS } from '@/chat/composer/keepsFocus';
import { mentionChoices, type MentionPickerEntry } from './mentionChoices';
import { getActiveMentionQuery, withMention, withoutMentionQuery } from './mentions';

/** Rises over the messages while a name is typed after an "@". */
export function MentionPicker() {
  // The key gives each conversation a fresh picker, so a half-made selection isn't carried into
  // another chat.
  const id = useChatContext((chat) => chat.currentConversation?.conversationID);
  return id ? <OpenPicker key={id} composer={composerOf(id)} /> : null;
}

/** Several people are being selected; the field holds the text from before and their names. */
interface Several {
  before: Pick<ReturnType<Composer['state']['get']>, 'text' | 'mentions'>;
  picked: readonly MentionPickerEntry[];
  /** The text in the field; the selection ends when the user types something else. */
  text: string;
}

function OpenPicker({ composer }: { composer: Composer }) {
  const text = useStore(composer.state, (state) => state.text);
  const closedAt = useStore(composer.state, (state) => state.mentionsClosedAt);
  const [several, setSeveral] = useState<Several | null>(null);
  // A draft that ends in "@" doesn't open the list: only a newly typed "@" does.
  useLayoutEffect(
    () => composer.change({ mentionsClosedAt: composer.state.get().text }),
    [composer],
  );
  const query = getActiveMentionQuery(text);
  // Comparing texts ends the selection without any event: one typed character makes them differ.
  // With no selection, undefined never equals the text.
  const isPicking = several?.text === text;
  // A running selection keeps the list open even when the field, now ending in names, holds no
  // query.
  if (!isPicking && (query === null || closedAt === text)) return null;
  return (
    <Choices
      composer={composer}
      query={query ?? ''}
      several={isPicking ? several : null}
      onSeveral={setSeveral}
    />
  );
}

function fetchGroupMembers(groupID: string): void {
  if (!groupID) return;
  TUIGroupService.getGroupMemberList({ groupID }).catch((error: unknown) =>
    console.warn('[chat] members not read', error),
  );
}

interface ChoicesProps {
  composer: Composer;
  query: string;
  several: Several | null;
  onSeveral(several: Several | null): void;
}

function Choices({ composer, query, several, onSeveral }: ChoicesProps) {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const members = useEngineData(StoreName.GRP, 'currentGroupMemberList');
  const isComplete = useEngineData(StoreName.GRP, 'isCompleted');
  const { isGroup, conversationID, state } = composer;
  const [height, setHeight] = useState(0);
  const choices = mentionChoices({
    query,
    isGroup,
    members,
    me: TUIChatEngine.getMyUserID(),
    everybody: t('Conversation.MENTION_ALL').slice(1),
  });
  // Stays empty for a chat of two and for a fully loaded group, which turns off both ways of
  // loading below.
  const groupID = isGroup && !isComplete ? peerOf(conversationID) : '';
  // The person may be on a later page of members, so pages are loaded until the list is full.
  const isShort = choices.length < FULL;
  // The members are a dependency because each new page must trigger the next check. If a query
  // matches 3 people on the first page, 3 is below 12 and another page is fetched, until 12 match
  // or the list is complete. After a failed request the members stay the same, so this effect
  // doesn't repeat it.
  useEffect(() => {
    if (isShort) fetchGroupMembers(groupID);
  }, [isShort, groupID, members]);

  const closeMentionPicker = () => {
    onSeveral(null);
    composer.change({ mentionsClosedAt: state.get().text });
  };
  // Reads the latest props when it is called, so the back handler needn't be registered again at
  // each keystroke.
  const back = useEffectEvent(closeMentionPicker);
  // A group keeps the sheet open without matches, to say so and to load more members; a chat of
  // two shows nothing then.
  const isShown = isGroup || choices.length > 0;
  useEffect(() => {
    if (isShown) return closeOnBack(() => back());
  }, [isShown]);

  if (!isShown) return null;
  const choose = (choice: MentionPickerEntry) => {
    if (several) return pick(choice, several);
    if (!isAiMentionUserId(choice.userID)) return composer.mention(choice);
    // The assistant isn't mentioned in the chat: the query is taken off and the rest becomes the
    // prompt.
    const draftPrompt = withoutMentionQuery(state.get().text).trim();
    composer.change({ text: draftPrompt, mentions: [] });
    navigateToAiAssistant({ draftPrompt });
  };
  const pick = (choice: MentionPickerEntry, { before, picked }: Several) => {
    // A tap toggles. With A and B picked, tapping B leaves one other, so B goes; tapping C leaves
    // both, the length is unchanged and C is added.
    const others = picked.filter(({ userID }) => userID !== choice.userID);
    const next = others.length === picked.length ? [...picked, choice] : others;
    // The names are written anew onto the text from before, so a person who is deselected vanishes
    // from the field too.
    const text = next.reduce(
      (written, { displayName }) => withMention(written, displayName),
      before.text,
    );
    // The composer and the selection must get the same text, or the comparison in OpenPicker would
    // end the selection.
    composer.change({ text, mentions: [...before.mentions, ...next] });
    onSeveral({ before, picked: next, text });
  };
  // Nobody is picked yet, and the field's current text counts as the selection's text, so the list
  // stays open.
  const begin = () => {
    const { text, mentions } = state.get();
    onSeveral({ before: { text, mentions }, picked: [], text });
  };

  // The sheet leaves 72 points of the layer free where it can: a height of 700 allows 628, 350
  // allows 320, and 300 allows just 300. Until the layer is measured the limit is 0.
  return (
    <View onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)} style={styles.layer}>
      <Pressable
        role="button"
        aria-label={t('chatMention.close')}
        onPress={closeMentionPicker}
        style={[StyleSheet.absoluteFill, { backgroundColor: v9.mask }]}
      />
      <View
        {...KEEPS_FOCUS}
        style={[
          styles.sheet,
          { backgroundColor: v9.bgCard, maxHeight: Math.min(height, Math.max(320, height - 72)) },
        ]}
      >
        {isGroup && (
          <View style={styles.header}>
            <Tappable
              {...KEEPS_FOCUS}
              onPress={several ? closeMentionPicker : begin}
              style={styles.headerButton}
            >
              <Text style={[styles.headerText, { color: v9.brandDeep }]}>
                {t(several ? 'chatMention.done' : 'chatMention.multiSelect')}
              </Text>
            </Tappable>
          </View>
        )}
        <FlatList
          data={choices}
          keyExtractor={({ userID }) => userID}
          keyboardShouldPersistTaps="always"
          showsVerticalScrollIndicator={false}
          onEndReached={() => fetchGroupMembers(groupID)}
          onEndReachedThreshold={0.4}
          ListEmptyComponent={
            <Text style={[styles.empty, { color: v9.textSub }]}>{t('chatMention.noMatch')}</Text>
          }
          renderItem={({ item }) => (
            <UserRow
              user={{ ...item, name: item.displayName }}
              isChecked={several?.picked.some(({ userID }) => userID === item.userID)}
              onPress={() => choose(item)}
            />
          )}
        />
      </View>
    </View>
  );
}

/** As many rows as a screen can show. */
const FULL = 12;

/**
 * The layer aligns its content to the bottom, so a short list leaves the mask above it free to be
 * pressed.
 */
const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, justifyContent: 'flex-end' },
  sheet: { borderTopLeftRadius: 14, borderTopRightRadius: 14, overflow: 'hidden' },
  header: { height: 56, flexDirection: 'row', justifyContent: 'flex-end', alignItems: 'center' },
  headerButton: { minWidth: 64, height: 44, alignItems: 'center', justifyContent: 'center' },
  headerText: { ...typography.body, fontWeight: '600' },
  empty: { padding: 24, textAlign: 'center', ...typography.base },
});
