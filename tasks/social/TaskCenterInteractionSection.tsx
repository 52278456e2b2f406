/*
 * Shows the day's social tasks with their progress and rewards, or nothing when the feature is off
 * or there is nothing to list. The section takes one interaction object, lets buildSocialTaskRows
 * choose and order the tasks, and passes them on to be drawn as rows; designated accounts go to a
 * component of their own. Progress comes from taskProgress, which the row and its outcome text
 * both call on the same task. A pause today travels down as isPaused and outranks a finished task.
 * Nothing is stored here: what is shown is worked out from the props at each render.
 */
import { CommonActions, useNavigation } from '@react-navigation/native';
import { StyleSheet, Text, View } from 'react-native';
import type {
  TaskCenterInteraction,
  TaskCenterInteractionTask,
} from '@/foundation/api/taskCenter/interaction';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Icon, type IconName } from '@/foundation/ui/Icon';
import { ListGroup } from '@/foundation/ui/ListRow';
import { formatBalance } from '@/tasks/parts/amounts';
import { SectionHeader } from '@/tasks/parts/SectionHeader';
import { TaskRow } from '@/tasks/parts/TaskRow';
import { DesignatedAccounts } from './DesignatedAccounts';
import { taskProgress, buildSocialTaskRows } from './socialTasks';

/** The daily tasks: posts, likes, comments, reposts and follows. */
export function TaskCenterInteractionSection({
  interaction,
}: {
  interaction: TaskCenterInteraction;
}) {
  const t = useTexts();
  const { enabled, tasks, designatedAccounts, pausedToday, riskFlagged, budget } = interaction;
  const rows = buildSocialTaskRows(tasks);
  // Disabled accounts go before the count below, so they neither keep an otherwise empty section
  // on screen nor reach the account list.
  const accounts = designatedAccounts.filter((account) => account.enabled);
  // This return has to stay below useTexts, because React needs the same hooks to run at each
  // render.
  if (!enabled || rows.length + accounts.length === 0) return null;
  const [used, cap] = [formatBalance(budget.used), formatBalance(budget.cap)];
  return (
    <View style={styles.section}>
      <SectionHeader
        title={t('taskCenter.interaction.sectionTitle')}
        tag={t('taskCenter.interaction.newTag')}
        about={t('taskCenter.interaction.sectionMeta')}
      />
      {riskFlagged && (
        <Banner icon="alert-circle-outline" text={t('taskCenter.interaction.riskNotice')} />
      )}
      {pausedToday && (
        <Banner
          icon="time-outline"
          title={t('taskCenter.interaction.pausedTitle')}
          text={`${used} / ${cap} · ${t('taskCenter.interaction.pausedSub')}`}
        />
      )}
      {rows.length > 0 && (
        <ListGroup>
          {rows.map((task) => (
            <SocialTaskRow key={task.taskCode} task={task} isPaused={pausedToday} />
          ))}
        </ListGroup>
      )}
      {accounts.length > 0 && <DesignatedAccounts accounts={accounts} isPaused={pausedToday} />}
    </View>
  );
}

/**
 * Taken from the builder's result: an API task with title, icon and action merged in. A field
 * added to the table there reaches this type without a second declaration.
 */
type Row = ReturnType<typeof buildSocialTaskRows>[number];

function SocialTaskRow({ task, isPaused }: { task: Row; isPaused: boolean }) {
  const t = useTexts();
  const navigation = useNavigation();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const { v9 } = theme;
  const { taskCode, lottery, dailyLimit, todayCount, icon, title } = task;
  // With a limit of 5, a count of 2 gives a part of 0.4 and a bar 40% wide, while a count of 7 is
  // held at 1. Without a limit the part is 0 and the task is not done, so its bar stays empty.
  const { isDone, part } = taskProgress(task);
  const points = formatBalance(task.points);
  const count = formatBalance(todayCount);
  // Only a post has a screen of its own to open; the other tasks, following included, lead to the
  // Discover tab inside Main.
  const openTask = () =>
    taskCode === 'post'
      ? navigation.dispatch(CommonActions.navigate('ComposePost'))
      : navigation.navigate('Main', { screen: 'DiscoverTab' });
  // The pause is tested first here and for the action below, so that bar and label agree when a
  // finished task falls on a paused day.
  const ground = isPaused ? v9.textSub : isDone ? v9.income : v9.brand;
  const action = isPaused
    ? 'taskCenter.interaction.paused'
    : isDone
      ? 'taskCenter.interaction.done'
      : task.action;
  return (
    <TaskRow
      icon={icon}
      title={t(title)}
      reward={t(
        lottery ? 'taskCenter.interaction.rewardRandom' : 'taskCenter.interaction.rewardPer',
        { points },
      )}
      about={[
        dailyLimit === null
          ? t('taskCenter.interaction.countOnly', { count })
          : t('taskCenter.interaction.progress', { count, limit: formatBalance(dailyLimit) }),
        <Outcome key="outcome" task={task} />,
      ]}
      isDone={isDone && !isPaused}
      isClosed={isPaused}
      action={t(action)}
      onPress={isPaused ? undefined : openTask}
    >
      <View style={[styles.bar, { backgroundColor: v9.bgField }]}>
        <View
          style={[styles.filled, { width: `${Math.round(100 * part)}%`, backgroundColor: ground }]}
        />
      </View>
      {taskCode === 'post' && (
        <Text style={common.subText}>{t('taskCenter.interaction.taskPostHint')}</Text>
      )}
    </TaskRow>
  );
}

/**
 * Each form starts with a dot separator because it stands right behind the count in the same line.
 * The lottery must be tested before the points: taskProgress reports 0 earned for it, which would
 * otherwise read as nothing earned.
 */
function Outcome({ task }: { task: TaskCenterInteractionTask }) {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const { earned, isDone } = taskProgress(task);
  if (task.lottery) {
    return ` · ${t(isDone ? 'taskCenter.interaction.done' : 'taskCenter.interaction.lotteryHint')}`;
  }
  if (earned <= 0) return ` · ${t('taskCenter.interaction.notEarned')}`;
  return (
    <>
      {' · '}
      <Text style={{ color: v9.income }}>
        {t('taskCenter.interaction.earned', { points: formatBalance(earned) })}
      </Text>
    </>
  );
}

/**
 * The title is optional: the risk notice has text alone, the pause notice has both.
 */
function Banner({ icon, title, text }: { icon: IconName; title?: string; text: string }) {
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const { v9 } = theme;
  return (
    <View style={[styles.banner, { backgroundColor: v9.outgoSoft }]}>
      <Icon name={icon} size={20} color={v9.outgo} />
      <View style={styles.words}>
        {title && <Text style={common.rowTitleMedium}>{title}</Text>}
        <Text style={[common.subText, { color: v9.textTitle }]}>{text}</Text>
      </View>
    </View>
  );
}

/**
 * The track clips its filling, and both are 4 high, so the two heights must change together. In a
 * banner, words takes the width left beside the icon, which lets long text wrap.
 */
const styles = StyleSheet.create({
  section: { gap: 8 },
  bar: { height: 4, marginTop: 6, borderRadius: 2, overflow: 'hidden' },
  filled: { height: 4, borderRadius: 2 },
  banner: { flexDirection: 'row', gap: 10, padding: 12, borderRadius: 12 },
  words: { flex: 1, gap: 2 },
});
