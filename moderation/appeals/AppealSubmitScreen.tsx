import { StackActions, useIsFocused, useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, Text } from 'react-native';
import { eligibleAppealsQuery, myAppealsQuery } from '@/foundation/api/appeals';
import type { UgcAppeal } from '@/foundation/api/appeals.types';
import { useStore } from '@/foundation/flow/store';
import { language } from '@/foundation/i18n/language';
import { useTexts } from '@/foundation/i18n/texts';
import type { ScreenProps } from '@/foundation/navigation/routes';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { theme } from '@/foundation/theme/theme';
import { Button } from '@/foundation/ui/Button';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { Tappable } from '@/foundation/ui/Tappable';
import { AppealPage } from '@/moderation/parts/AppealPage';
import { NoteLine } from '@/moderation/parts/NoteLine';
import { EvidenceImages } from '@/moderation/parts/EvidenceImages';
import { StatusCard } from '@/moderation/parts/StatusCard';
import { TextAreaWithCounter } from '@/moderation/parts/TextAreaWithCounter';
import { penaltyLabel } from './penaltyRules';
import { appealAgainst, appendSuggestion, sendAppeal } from './sendAppeal';

const MAX_REASON_LENGTH = 500;
const MAX_EVIDENCE_IMAGES = 3;

const SUGGESTIONS = [
  ['appeal.submit.suggestion1', 'appeal.submit.suggestion2', 'appeal.submit.suggestion3'],
  ['appeal.submit.suggestion4'],
] as const;

export function AppealSubmitScreen({ route }: ScreenProps<'AppealSubmit'>) {
  const t = useTexts();
  const navigation = useNavigation();
  const { violationId } = route.params;
  const asked = useQuery({ ...eligibleAppealsQuery, refetchOnMount: 'always' });
  const eligible = asked.data;
  const [reason, setReason] = useState('');
  const [images, setImages] = useState<readonly string[]>([]);
  const [isSending, setSending] = useState(false);
  const [sent, setSent] = useState<UgcAppeal>();
  const isFocused = useIsFocused();
  const mine = useQuery(myAppealsQuery);
  const appeal = sent ?? appealAgainst(mine.data, violationId);
  // Another page may cover this one when the answer comes: the result then opens on the way back.
  useEffect(() => {
    if (appeal && isFocused) navigation.dispatch(StackActions.replace('AppealResult', { appeal }));
  }, [appeal, isFocused, navigation]);

  // A message in a chat has the id of the penalty only.
  const known = eligible?.find((violation) => violation.violationId === violationId);
  const penalty = { ...known, ...route.params };
  // Data from before the penalty doesn't have it yet.
  const isAnswered = asked.isFetchedAfterMount && !asked.isError && !mine.isFetching;
  if (isAnswered && !known && !appeal && !isSending) {
    return (
      <AppealPage title={t('appeal.header.appealSubmit')}>
        <EmptyState
          icon="time-outline"
          title={t('appeal.submit.closed')}
          subtitle={t('appeal.submit.closedSub')}
          action={{
            label: t('appeal.help.records'),
            onPress: () => navigation.dispatch(StackActions.replace('ViolationRecords')),
          }}
        />
      </AppealPage>
    );
  }
  const send = async () => {
    setSending(true);
    const taken = await sendAppeal(violationId, reason, images);
    if (taken) setSent(taken);
    else setSending(false);
  };
  return (
    <AppealPage
      title={t('appeal.header.appealSubmit')}
      footer={
        <Button
          label={t('appeal.action.submit')}
          disabled={reason.trim() === ''}
          loading={isSending}
          onPress={() => void send()}
        />
      }
    >
      <StatusCard
        tone="amber"
        icon="alert-circle-outline"
        title={t('appeal.submit.caseTitle', {
          penalty: penaltyLabel(penalty.penaltyAction, t),
          id: violationId,
        })}
        body={t('appeal.submit.deadline', {
          date: penalty.appealDeadlineLabel ?? t('appeal.penalty.within7'),
        })}
      />
      <TextAreaWithCounter
        label={t('appeal.submit.reasonLabel')}
        isNeeded
        placeholder={t('appeal.submit.placeholder')}
        most={MAX_REASON_LENGTH}
        value={reason}
        isSending={isSending}
        onChange={setReason}
      />
      <Suggestions
        onPress={(suggestion, separator) =>
          setReason((text) =>
            appendSuggestion(text, suggestion, separator).slice(0, MAX_REASON_LENGTH),
          )
        }
      />
      <EvidenceImages
        label={t('appeal.submit.evidence', { max: MAX_EVIDENCE_IMAGES })}
        images={images}
        most={MAX_EVIDENCE_IMAGES}
        onChange={setImages}
      />
      <NoteLine text={t('appeal.submit.note')} />
    </AppealPage>
  );
}

function Suggestions({ onPress }: { onPress: (text: string, separator: string) => void }) {
  const t = useTexts();
  const separator = useStore(language) === 'en' ? '; ' : '；';
  return SUGGESTIONS.map((row) => (
    <ScrollView
      key={row[0]}
      horizontal
      showsHorizontalScrollIndicator={false}
      contentContainerStyle={styles.chips}
      style={styles.row}
    >
      {row.map((key) => (
        <Tappable key={key} onPress={() => onPress(t(key), separator)} style={styles.chip}>
          <Text {...SNUG_TEXT} style={commonStylesFor(theme).rowValue}>
            {t(key)}
          </Text>
        </Tappable>
      ))}
    </ScrollView>
  ));
}

const styles = StyleSheet.create({
  // From edge to edge, so that a cut chip shows that the row can be scrolled.
  row: { flexGrow: 0, marginHorizontal: -16 },
  chips: { gap: 8, paddingHorizontal: 16 },
  chip: {
    minHeight: 44,
    justifyContent: 'center',
    paddingHorizontal: 14,
    borderRadius: 22,
    backgroundColor: theme.v9.bgCard,
  },
});
