import { LegendList } from '@legendapp/list/react-native';
import { useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { pressMessage } from '@/chat/kinds/kindTable';
import { showPictures } from '@/chat/media/mediaPreview';
import { MessageBoundary } from '@/chat/messages/MessageBoundary';
import { errorReason } from '@/foundation/errors/errorReason';
import { t as translate, useTexts } from '@/foundation/i18n/texts';
import { whileOnPage } from '@/foundation/navigation/whileOnPage';
import type { ScreenProps } from '@/foundation/navigation/routes';
import { queryClient } from '@/foundation/query/queryClient';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { Button } from '@/foundation/ui/Button';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { Loaded, LoadFailed } from '@/foundation/ui/page/Loaded';
import { useAppSafeAreaInsets } from '@/foundation/ui/page/safeArea';
import { ScreenHeader } from '@/foundation/ui/page/ScreenHeader';
import { TYPES } from '@/platform/im/constants';
import { MergerSubMessageRow } from './MergerSubMessageRow';
import {
  buildMergerAbstractFallbackList,
  picturesOf,
  rowID,
  shownModel,
  withSummaryLine,
} from './mergerSubMessageRows';
import { downloadMergerMessageList } from './mergerMessageList';
import { canResolveMergerSubMessageContent, type MergerSubMessage } from './mergerSubMessage';
import {
  forgetHistory,
  openedHistory,
  openMergerMessage,
  type HistoryMessage,
} from './openMergerMessage';

const historyQuery = (history: HistoryMessage) => ({
  queryKey: ['forwardedHistory', history.ID],
  queryFn: () => downloadMergerMessageList(history),
  retry: false,
  gcTime: 0,
});

/** The messages of a forwarded history; a history inside it opens above it. */
export function MergerMessageDetailScreen({ route }: ScreenProps<'MergerMessageDetail'>) {
  const { messageId } = route.params;
  const t = useTexts();
  const navigation = useNavigation();
  const common = commonStylesFor(useAppTheme().theme);
  // Histories opened later above this page don't change it.
  const [history] = useState(() => openedHistory(messageId));
  useEffect(() => () => forgetHistory(messageId), [messageId]);
  return (
    <View style={common.page}>
      <ScreenHeader
        title={history?.payload.title || history?.payload.compatibleText || t('forward.history')}
        onBack={() => navigation.goBack()}
      />
      {history ? (
        <History history={history} />
      ) : (
        <EmptyState icon="chatbubbles-outline" title={t('history.unavailable')} />
      )}
    </View>
  );
}

/** A history that can't be loaded shows the summary of its card. */
function History({ history }: { history: HistoryMessage }) {
  const { data, error, refetch } = useQuery(historyQuery(history));
  const { abstractList } = history.payload;
  const isTooDeep = errorReason(error) === 'tooDeep';
  const summary = error && !isTooDeep ? buildMergerAbstractFallbackList(abstractList) : [];
  const loaded = data?.map((message, at) => withSummaryLine(message, abstractList[at]));
  const known = loaded ?? (summary.length > 0 ? summary : undefined);
  return (
    <Loaded
      query={{ data: known, error, refetch }}
      failed={isTooDeep ? 'history.tooDeep' : 'history.failed'}
      empty={<LoadFailed query={{ error, refetch }} failed="history.failed" />}
    >
      {(messages) => (
        <Messages
          history={history}
          messages={messages}
          onRetry={data ? undefined : () => void refetch()}
        />
      )}
    </Loaded>
  );
}

interface MessagesProps {
  history: HistoryMessage;
  messages: readonly MergerSubMessage[];
  /** Left out where the messages are more than a summary. */
  onRetry?: () => void;
}

function Messages({ history, messages, onRetry }: MessagesProps) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const { bottom } = useAppSafeAreaInsets();
  const [busyRow, setBusyRow] = useState<number | null>(null);

  const press = async (at: number) => {
    if (busyRow !== null) return;
    setBusyRow(at);
    await openMergerSubMessage(history, messages, at);
    setBusyRow(null);
  };
  return (
    <LegendList
      data={messages}
      extraData={busyRow}
      keyExtractor={(_, at) => rowID(history.ID, at)}
      estimatedItemSize={76}
      contentContainerStyle={{ paddingTop: 8, paddingBottom: bottom + 32 }}
      ListHeaderComponent={
        onRetry ? (
          <View style={[styles.notice, { backgroundColor: theme.v9.bgCard }]}>
            <Text style={[common.subText, styles.noticeText]}>{t('history.summaryOnly')}</Text>
            <Button kind="small" label={t('loading.retry')} onPress={onRetry} />
          </View>
        ) : null
      }
      renderItem={({ item, index }) => (
        <MessageBoundary>
          <MergerSubMessageRow
            message={item}
            ID={rowID(history.ID, index)}
            isBusy={busyRow === index}
            onPress={() => void press(index)}
          />
        </MessageBoundary>
      )}
    />
  );
}

/** Looks once more for media that had no address, as when its link had run out. */
async function findAgain(history: HistoryMessage): Promise<MergerSubMessage[]> {
  const messages = await downloadMergerMessageList(history, { forceRefresh: true }).catch(() => []);
  if (messages.length > 0) queryClient.setQueryData(historyQuery(history).queryKey, messages);
  return messages;
}

async function openMergerSubMessage(
  history: HistoryMessage,
  known: readonly MergerSubMessage[],
  at: number,
): Promise<void> {
  const isThere = whileOnPage();
  const isKnown = known[at] !== undefined && canResolveMergerSubMessageContent(known[at]);
  const messages = isKnown ? known : await findAgain(history);
  if (!isThere()) return;
  const message = messages[at];
  if (!message || !canResolveMergerSubMessageContent(message)) {
    return showThemedAlert({ message: translate('history.mediaGone') });
  }
  const ID = rowID(history.ID, at);
  if (message.type === TYPES.MSG_MERGER)
    return openMergerMessage({ ...message, ID: message.ID || ID });
  const pictures = picturesOf(messages, history.ID);
  const index = pictures.findIndex(({ messageId }) => messageId === ID);
  if (index >= 0) showPictures(pictures, index);
  else pressMessage(shownModel(message, ID, translate));
}

const styles = StyleSheet.create({
  notice: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    marginHorizontal: 16,
    marginBottom: 8,
    padding: 12,
    borderRadius: 12,
  },
  noticeText: { flex: 1 },
});
