import { useQuery } from '@tanstack/react-query';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { formatChatMessageTime } from '@/chat/core/timeFormat';
import { wordsOfMessage } from '@/chat/kinds/kindTable';
import { useStore } from '@/foundation/flow/store';
import { language } from '@/foundation/i18n/language';
import { useTexts } from '@/foundation/i18n/texts';
import { shownNick } from '@/foundation/people/shownNick';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { timeZone } from '@/foundation/time/present';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { Loaded } from '@/foundation/ui/page/Loaded';
import { Tappable } from '@/foundation/ui/Tappable';
import { Tick } from '@/foundation/ui/Tick';
import type { IMMessage } from '@/platform/im/models/messages';
import { recentMessagesForReportQuery } from './reportEvidence';

interface EvidencePickerProps {
  conversationID: string;
  picked: readonly IMMessage[];
  onChange(picked: readonly IMMessage[]): void;
}

/** The newest messages of the chat, to be ticked as evidence. */
export function EvidencePicker({ conversationID, picked, onChange }: EvidencePickerProps) {
  const t = useTexts();
  const locale = useStore(language);
  const zone = useStore(timeZone);
  const common = commonStylesFor(useAppTheme().theme);
  const messages = useQuery(recentMessagesForReportQuery(conversationID));
  const isPicked = new Set(picked.map(({ ID }) => ID));
  // In the order of the messages, not of the selection.
  const toggle = (toggled: IMMessage) =>
    onChange(
      (messages.data ?? []).filter((one) => isPicked.has(one.ID) !== (one.ID === toggled.ID)),
    );
  return (
    <FlatList
      data={messages.data}
      keyExtractor={({ ID }) => ID}
      style={styles.list}
      ListEmptyComponent={
        <Loaded
          query={messages}
          failed="chatMoreAlerts.reportLoadMessagesFailed"
          empty={
            <EmptyState icon="chatbubbles-outline" title={t('chatMore.reportPickMessagesEmpty')} />
          }
        />
      }
      renderItem={({ item }) => (
        <Tappable
          role="checkbox"
          aria-checked={isPicked.has(item.ID)}
          feedback="highlight"
          onPress={() => toggle(item)}
          style={styles.row}
        >
          <Tick isOn={isPicked.has(item.ID)} />
          <View style={styles.texts}>
            <Text numberOfLines={1} style={common.subText}>
              {`${shownNick(item.nick, t) || item.from} · ${formatChatMessageTime(item.time * 1000, locale, zone)}`}
            </Text>
            <Text numberOfLines={3} style={common.bodyText}>
              {wordsOfMessage(item, t)}
            </Text>
          </View>
        </Tappable>
      )}
    />
  );
}

const styles = StyleSheet.create({
  list: { flex: 1 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 56, paddingVertical: 8 },
  texts: { flex: 1, gap: 2 },
});
