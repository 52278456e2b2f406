/*
 * Lists accounts whose following earns points, with a button for those not yet followed. Names and
 * pictures come from a profile query per account, while the points and the follow state come from
 * the task data. A follow shows its reward and then refreshes the task data, which is what moves
 * the row from the button to its finished text.
 */
import { useQueries } from '@tanstack/react-query';
import { StyleSheet, Text, View } from 'react-native';
import { followOrUnfollow } from '@/foundation/people/follow';
import { refreshTaskCenter } from '@/foundation/api/taskCenter/taskCalls';
import type { TaskCenterDesignatedAccount } from '@/foundation/api/taskCenter/interaction';
import { userProfileQuery } from '@/foundation/api/userProfile';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Button } from '@/foundation/ui/Button';
import { ListGroup } from '@/foundation/ui/ListRow';
import { SystemImAvatar } from '@/foundation/ui/people/Avatar';
import { useAction } from '@/foundation/ui/useAction';
import { formatBalance } from '@/tasks/parts/amounts';
import { PointsPill } from '@/tasks/parts/PointsPill';
import { SectionHeader } from '@/tasks/parts/SectionHeader';
import { showSocialRewardToast } from '@/tasks/rewards/socialReward';

interface DesignatedAccountsProps {
  accounts: readonly TaskCenterDesignatedAccount[];
  /**
   * Disables the follow buttons and changes their label; rows already followed or paid look the
   * same as before.
   */
  isPaused: boolean;
}

/** Accounts that give points for following them, once. */
export function DesignatedAccounts({ accounts, isPaused }: DesignatedAccountsProps) {
  const t = useTexts();
  const common = commonStylesFor(useAppTheme().theme);
  // The results come in the order of the accounts, which is what lets the rows below find their
  // profile by index.
  const people = useQueries({ queries: accounts.map(({ userId }) => userProfileQuery(userId)) });
  return (
    <>
      <SectionHeader
        title={t('taskCenter.interaction.designatedTitle')}
        about={t('taskCenter.interaction.designatedMeta')}
      />
      <ListGroup>
        {accounts.map((account, at) => {
          // Undefined while the profile loads or after it failed. The row then shows the user id
          // as its name and has no second line.
          const person = people[at]?.data;
          return (
            <DesignatedAccountRow
              key={account.userId}
              account={account}
              name={person?.name?.trim() || account.userId}
              about={person?.vornaId ? `@${person.vornaId}` : undefined}
              picture={person?.profileImage?.trim()}
              isPaused={isPaused}
            />
          );
        })}
      </ListGroup>
      <Text style={common.cardHint}>{t('taskCenter.interaction.designatedNote')}</Text>
    </>
  );
}

/**
 * The name is always filled, by the user id if need be; the other profile texts may be missing.
 */
interface DesignatedAccountRowProps {
  account: TaskCenterDesignatedAccount;
  name: string;
  about?: string;
  picture?: string;
  isPaused: boolean;
}

/**
 * Kept outside the row and given the user id, so it depends on no state of the component.
 */
async function followAccount(userId: string): Promise<void> {
  const result = await followOrUnfollow(userId, false);
  // Without a result there is no reward to tell of and nothing to refresh.
  if (!result) return;
  // The 'follow' action together with the task code 'follow_designated' selects the title for
  // official accounts. Without points or a review nothing is shown, and the result is ignored
  // here.
  showSocialRewardToast(result.reward, 'follow');
  // Awaited, so that the action lasts until the refresh is over and the button does not look ready
  // again in between.
  await refreshTaskCenter();
}

function DesignatedAccountRow(props: DesignatedAccountRowProps) {
  const { account, name, about, picture, isPaused } = props;
  const { userId, followed, rewardStatus, points } = account;
  const t = useTexts();
  const common = commonStylesFor(useAppTheme().theme);
  // Each row has an action of its own, so a running follow shows on its own button and leaves the
  // others usable.
  const following = useAction(followAccount, 'assets.loadFailed');
  // Payment outranks the follow state: an account that is paid but no longer followed still shows
  // as done and offers no button, since the points are given once.
  const isPaid = rewardStatus === 'credited';
  return (
    <View style={common.pictureRow}>
      <SystemImAvatar uri={picture} name={name} size={42} />
      <View style={common.pictureRowTexts}>
        <View style={styles.name}>
          <Text numberOfLines={1} style={common.rowTitle}>
            {name}
          </Text>
          <PointsPill
            text={t('taskCenter.interaction.rewardExtra', { points: formatBalance(points) })}
          />
        </View>
        {about && (
          <Text numberOfLines={1} style={common.subText}>
            {about}
          </Text>
        )}
      </View>
      {isPaid || followed ? (
        <Text style={common.subText}>
          {t(isPaid ? 'taskCenter.interaction.done' : 'taskCenter.interaction.followed')}
        </Text>
      ) : (
        <Button
          kind="small"
          label={t(isPaused ? 'taskCenter.interaction.paused' : 'taskCenter.interaction.follow')}
          disabled={isPaused}
          loading={following.isRunning}
          onPress={() => void following.run(userId)}
        />
      )}
    </View>
  );
}

/**
 * A long name pushes the points onto a second line, where the small row gap applies instead of the
 * wider column gap.
 */
const styles = StyleSheet.create({
  name: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 8, rowGap: 2 },
});
