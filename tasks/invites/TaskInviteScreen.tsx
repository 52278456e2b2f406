import { useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { Image } from 'expo-image';
import { LinearGradient } from 'expo-linear-gradient';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import gift from '@/assets/task-center/gift.svg';
import {
  taskCenterInviteQuery,
  type TaskCenterInviteInfo,
} from '@/foundation/api/taskCenter/invites';
import { pullTaskCenter } from '@/foundation/api/taskCenter/taskCalls';
import { t as say, useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Button } from '@/foundation/ui/Button';
import { Icon } from '@/foundation/ui/Icon';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import { Loaded } from '@/foundation/ui/page/Loaded';
import { Page } from '@/foundation/ui/page/Page';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { Tappable } from '@/foundation/ui/Tappable';
import { copyText } from '@/foundation/ui/toasts/copyText';
import { useAction } from '@/foundation/ui/useAction';
import { shareText } from '@/platform/device/shareText';
import { TASK_CENTER_ACCENT } from '@/tasks/parts/taskCenterAccent';
import { useTaskCenterRefreshOnFocus } from '@/tasks/parts/useTaskCenterRefreshOnFocus';
import { buildTaskCenterInviteLink, shortLink } from './inviteLink';
import { InvitePosterDialog } from './InvitePosterDialog';
import { InviteRecords } from './InviteRecords';
import { KaitoCard } from './KaitoCard';

async function shareInviteLink(link: string): Promise<void> {
  const message = `${say('taskCenter.invite.shareMessage')}\n${link}`;
  // If the text can't be shared, it is copied.
  if (await shareText(say('taskCenter.invite.title'), message)) return;
  copyText(message, say('taskCenter.invite.copied'));
}

const readInvites = () => pullTaskCenter(taskCenterInviteQuery());

/** The page to invite friends. */
export function TaskInviteScreen() {
  const t = useTexts();
  const invite = useQuery(taskCenterInviteQuery());
  useTaskCenterRefreshOnFocus(readInvites);
  const [pulls, setPulls] = useState(0);
  const pull = async () => {
    await readInvites();
    setPulls((before) => before + 1);
  };
  return (
    <Page title={t('taskCenter.invite.title')} onRefresh={pull}>
      <Loaded query={invite} failed="assets.loadFailed">
        {(info) => <Content info={info} pulls={pulls} />}
      </Loaded>
    </Page>
  );
}

function Content({ info, pulls }: { info: TaskCenterInviteInfo; pulls: number }) {
  const t = useTexts();
  const { code } = info;
  const [isPosterOpen, setPosterOpen] = useState(false);
  const link = code && buildTaskCenterInviteLink(code);
  const sharing = useAction(shareInviteLink, 'assets.loadFailed');
  const copy = <Icon name="copy-outline" size={20} />;
  return (
    <>
      <InviteHero />
      <Counters info={info} />
      <ListGroup>
        <ListRow
          title={t('taskCenter.invite.myCode')}
          value={code || '--'}
          right={copy}
          disabled={!code}
          onPress={() => copyText(code, t('taskCenter.invite.copiedCode'))}
        />
        <ListRow
          title={t('taskCenter.invite.myLink')}
          value={link ? shortLink(link.replace(/^https?:\/\//, '')) : '--'}
          right={copy}
          disabled={!link}
          onPress={() => copyText(link, t('taskCenter.invite.copied'))}
        />
      </ListGroup>
      <KaitoCard pulls={pulls} />
      <InviteRecords relations={info.relations} />
      <View style={styles.actions}>
        <Button
          kind="outline"
          label={t('taskCenter.invite.shareToFriends')}
          disabled={!link}
          loading={sharing.isRunning}
          onPress={() => void sharing.run(link)}
          style={styles.action}
        />
        <Button
          label={t('taskCenter.invite.invitePoster')}
          disabled={!link}
          onPress={() => setPosterOpen(true)}
          style={styles.action}
        />
      </View>
      <InvitePosterDialog
        visible={isPosterOpen}
        code={code}
        link={link}
        onClose={() => setPosterOpen(false)}
      />
    </>
  );
}

function InviteHero() {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  return (
    <LinearGradient
      colors={TASK_CENTER_ACCENT.hero}
      style={[styles.hero, { borderRadius: theme.radius.xxl }]}
    >
      <View style={styles.words}>
        <Text role="heading" style={[common.titleMd, styles.white]}>
          {t('taskCenter.invite.heroTitle')}
        </Text>
        <Text style={[common.subText, styles.soft]}>{t('taskCenter.invite.heroSub')}</Text>
      </View>
      <Image aria-hidden source={gift} style={styles.gift} />
    </LinearGradient>
  );
}

function Counters({ info }: { info: TaskCenterInviteInfo }) {
  const t = useTexts();
  const navigation = useNavigation();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const { relations, effectiveCount, availableLotteryChances } = info;
  return (
    <View style={styles.counters}>
      <View style={[common.card, styles.counter]}>
        <Text style={common.amountText}>{relations.length}</Text>
        <Text {...SNUG_TEXT} style={common.subText}>
          {t('taskCenter.invite.invitedPeople')}
        </Text>
      </View>
      <View style={[common.card, styles.counter]}>
        <Text style={common.amountText}>{effectiveCount}</Text>
        <Text {...SNUG_TEXT} style={common.subText}>
          {t('taskCenter.invite.effectiveInvites')}
        </Text>
      </View>
      <Tappable
        onPress={() => navigation.navigate('TaskLottery')}
        style={[common.card, styles.counter, { backgroundColor: theme.v9.gold }]}
      >
        <Text style={common.amountText}>{availableLotteryChances}</Text>
        <Text
          {...SNUG_TEXT}
          numberOfLines={2}
          style={[common.subText, styles.centred, { color: theme.v9.textTitle }]}
        >
          {t('taskCenter.invite.drawChance')}
        </Text>
      </Tappable>
    </View>
  );
}

const styles = StyleSheet.create({
  hero: { flexDirection: 'row', alignItems: 'center', gap: 8, padding: 20, overflow: 'hidden' },
  words: { flex: 1, gap: 6 },
  white: { color: TASK_CENTER_ACCENT.white },
  soft: { color: TASK_CENTER_ACCENT.soft },
  gift: { width: 132, height: 108 },
  counters: { flexDirection: 'row', gap: 8 },
  counter: { flex: 1, alignItems: 'center', gap: 2, paddingHorizontal: 6 },
  centred: { textAlign: 'center' },
  actions: { flexDirection: 'row', gap: 12 },
  action: { flex: 1, paddingHorizontal: 8 },
});
