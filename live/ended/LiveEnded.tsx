import { useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { sessionReplayQuery, type LiveReplayRecord } from '@/foundation/api/live';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { Button } from '@/foundation/ui/Button';
import { Icon } from '@/foundation/ui/Icon';
import { useAppSafeAreaInsets } from '@/foundation/ui/page/safeArea';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { grouped } from '../liveWords';
import { formatCrowd, formatReplayDuration, formatShortDate } from '../replays/replay';
import type { EndedLive } from '../visit/liveVisit';
import { isFinalStage, replayStage, type ReplayStatusStage } from './replayStage';
import { ReplayStatusCard } from './ReplayStatusCard';

const FIRST_MS = 1500;
const NEXT_MS = 2500;
const MOST_READINGS = 24;

/** Read again until its fate is known; each new state of it gets the same patience anew. */
function useReplay({ sessionId, isRecorded }: EndedLive) {
  const { data, refetch } = useQuery({
    ...sessionReplayQuery(sessionId),
    enabled: isRecorded,
    staleTime: 0,
  });
  const isOpen = !isFinalStage(replayStage(isRecorded, data));
  useEffect(() => {
    if (!isOpen) return;
    let readings = 0;
    let timer = setTimeout(read, FIRST_MS);
    let isHere = true;
    async function read() {
      readings += 1;
      await refetch();
      if (isHere && readings < MOST_READINGS) timer = setTimeout(read, NEXT_MS);
    }
    return () => {
      isHere = false;
      clearTimeout(timer);
    };
  }, [isOpen, data?.status, refetch]);
  return data;
}

interface LiveEndedProps {
  live: EndedLive;
  isEmbedded: boolean;
  onClose(): void;
}

export function LiveEnded({ live, isEmbedded, onClose }: LiveEndedProps) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const { v9 } = theme;
  const common = commonStylesFor(theme);
  const { top, bottom } = useAppSafeAreaInsets();
  const replay = useReplay(live);
  const stage = replayStage(live.isRecorded, replay);
  const title = replay?.title || live.title || t('live.ended.thisLive');
  const note = NOTES[stage];
  return (
    <ScrollView
      style={common.page}
      contentContainerStyle={[
        common.body,
        { paddingTop: top + 44, paddingBottom: Math.max(bottom, 20) + 20 },
      ]}
    >
      <View style={styles.head}>
        <View style={[styles.badge, { backgroundColor: v9.incomeSoft }]}>
          <Icon name="checkmark" size={24} color={v9.income} />
        </View>
        <Text role="heading" style={[common.titleMd, styles.centred]}>
          {t('live.ended.title')}
        </Text>
        <Text numberOfLines={1} style={common.subText}>
          {title}
        </Text>
      </View>
      <View style={styles.figures}>
        <Figure value={grouped(live.viewers)} label={t('live.ended.viewers')} />
        <Figure
          value={formatReplayDuration(replay?.durationSec ?? live.seconds)}
          label={t('live.ended.duration')}
        />
        <Figure value={formatCrowd(live.likes)} label={t('live.ended.likes')} />
      </View>
      <ReplayProgress replay={replay} stage={stage} title={title} />
      {note && <Text style={[common.subText, styles.centred]}>{t(note)}</Text>}
      <Button
        block
        kind={stage === 'ready' ? 'tonal' : 'primary'}
        label={t(isEmbedded ? 'live.ended.backToList' : 'live.common.back')}
        onPress={onClose}
      />
    </ScrollView>
  );
}

/** Only for what may still come, or has come. */
const NOTES = {
  none: undefined,
  processing: 'live.ended.notePending',
  reviewing: 'live.ended.notePending',
  ready: 'live.ended.noteReady',
  failed: undefined,
  rejected: 'live.ended.noteRejected',
} as const;

interface ReplayProgressProps {
  replay: LiveReplayRecord | undefined;
  stage: ReplayStatusStage;
  title: string;
}

function ReplayProgress({ replay, stage, title }: ReplayProgressProps) {
  const t = useTexts();
  const navigation = useNavigation();
  const until = formatShortDate(replay?.expireAt);
  const reason = replay?.auditReason ?? null;
  const open = () => {
    if (!replay) return;
    const { replayId, playUrl, durationSec, viewCount, createdAt, expireAt } = replay;
    const liveDate = formatShortDate(createdAt);
    navigation.navigate('ReplayPlayback', {
      replayId,
      title,
      durationSec,
      expireAt,
      playCount: viewCount,
      status: 'ready',
      isOwner: true,
      ...(playUrl && { playUrl }),
      ...(liveDate && { liveDate }),
    });
  };
  return (
    <ReplayStatusCard
      stage={stage}
      reason={reason}
      expireNote={until ? t('live.ended.retainUntil', { date: until }) : undefined}
      onOpen={open}
      onContact={() => navigation.navigate('CustomerService')}
      onViewReason={() =>
        showThemedAlert({
          title: t('live.ended.rejectedTitle'),
          message: t('live.ended.rejectedMessage', {
            reason: reason ?? t('live.ended.defaultRejectReason'),
          }),
        })
      }
    />
  );
}

function Figure({ value, label }: { value: string; label: string }) {
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  return (
    <View style={[styles.figure, { backgroundColor: theme.v9.bgCard }]}>
      <Text {...SNUG_TEXT} style={common.titleMd}>
        {value}
      </Text>
      <Text {...SNUG_TEXT} style={common.subText}>
        {label}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  head: { alignItems: 'center', gap: 4, marginBottom: 8 },
  badge: {
    width: 56,
    height: 56,
    borderRadius: 28,
    marginBottom: 8,
    alignItems: 'center',
    justifyContent: 'center',
  },
  centred: { textAlign: 'center' },
  figures: { flexDirection: 'row', gap: 8 },
  figure: { flex: 1, alignItems: 'center', paddingVertical: 14, borderRadius: 16 },
});
