import { useQuery } from '@tanstack/react-query';
import { StyleSheet, Text, View } from 'react-native';
import { groupApplicationsQuery, useGroupApplications } from '@/chat/notices/groupApplications';
import { withIMChange } from '@/foundation/chat/chatClient';
import { AppError } from '@/foundation/errors/appError';
import { errorReason } from '@/foundation/errors/errorReason';
import { errorDetail } from '@/foundation/errors/errorText';
import { useTexts } from '@/foundation/i18n/texts';
import type { ScreenProps } from '@/foundation/navigation/routes';
import { onShowUserInfo } from '@/foundation/people/profileLayer';
import { queryClient } from '@/foundation/query/queryClient';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Button } from '@/foundation/ui/Button';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { Loaded } from '@/foundation/ui/page/Loaded';
import { Icon } from '@/foundation/ui/Icon';
import { Tappable } from '@/foundation/ui/Tappable';
import type { GroupApplication } from '@/platform/im/models/groups';
import { PeopleListPage } from '@/social/contacts/PeopleListPage';
import { UserRowWithAction } from '@/social/contacts/UserRowWithAction';
import { useBusyKeys } from '@/social/contacts/useBusyKeys';
import { changeGroup } from '@/social/groups/groupActions';

const INVITATION = 2;

const isStillPending = ({ messageKey }: GroupApplication) =>
  queryClient
    .fetchQuery({ ...groupApplicationsQuery, staleTime: 0 })
    .then((waiting) => waiting.some((one) => one.messageKey === messageKey));

async function answerGroupApplication(
  application: GroupApplication,
  isWelcome: boolean,
): Promise<void> {
  const send = () =>
    withIMChange((chat) =>
      chat.handleGroupApplication({ handleAction: isWelcome ? 'Agree' : 'Reject', application }),
    );
  const sendOnce = async () => {
    try {
      await send();
    } catch (error) {
      // A refusal without a reason: another admin may have answered the request first.
      const isUnexplained = errorReason(error) === 'refused' && errorDetail(error) === undefined;
      if (!isUnexplained || (await isStillPending(application))) throw error;
      throw new AppError('answered', 'groupApplication.answered');
    }
  };
  const failure = isWelcome ? 'groupApplication.approveFailed' : 'groupApplication.rejectFailed';
  await changeGroup(sendOnce, failure);
  await queryClient.invalidateQueries({ queryKey: groupApplicationsQuery.queryKey });
}

/** The requests to join the group. */
export function GroupApplicationScreen({ route }: ScreenProps<'GroupApplication'>) {
  const { groupID } = route.params;
  const t = useTexts();
  const waiting = useGroupApplications(groupID);
  const applications = useQuery(groupApplicationsQuery);
  const busy = useBusyKeys();
  const { theme } = useAppTheme();
  const { v9 } = theme;
  const common = commonStylesFor(theme);

  const empty = (
    <Loaded
      query={applications}
      failed="groupApplication.loadFailed"
      empty={<EmptyState drawing="people" title={t('groupApplication.empty')} />}
    />
  );
  return (
    <PeopleListPage
      title={t('groupApplication.title')}
      rows={waiting}
      keyOf={({ messageKey }) => messageKey}
      renderRow={(application) => {
        const { messageKey, userID, nick, avatar, note, applicationType, applicantNick } =
          application;
        const about =
          applicationType === INVITATION
            ? t('groupApplication.invitedBy', { name: applicantNick })
            : note || t('groupApplication.applyToJoin');
        const isBusy = busy.isBusy(messageKey);
        const run = (isWelcome: boolean) =>
          void busy.run(messageKey, () => answerGroupApplication(application, isWelcome));
        return (
          <UserRowWithAction
            words={about}
            user={{ userID, name: nick || userID, avatar }}
            onPress={() => onShowUserInfo({ userID, nick, avatar, addFriendEntry: 'group' })}
          >
            <View style={styles.answers}>
              <Tappable
                aria-label={t('groupApplication.reject')}
                disabled={isBusy}
                onPress={() => run(false)}
                style={styles.reject}
              >
                <Icon name="close" size={22} color={v9.textSub} />
              </Tappable>
              <Button
                kind="small"
                label={t('groupApplication.approve')}
                loading={isBusy}
                onPress={() => run(true)}
              />
            </View>
          </UserRowWithAction>
        );
      }}
      footer={
        waiting.length > 0 ? (
          <View style={styles.end}>
            <Text style={common.emptySubtitle}>{t('groupApplication.empty')}</Text>
          </View>
        ) : null
      }
      empty={empty}
    />
  );
}

const styles = StyleSheet.create({
  answers: { flexDirection: 'row', alignItems: 'center' },
  end: { paddingTop: 16, paddingHorizontal: 16 },
  reject: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
});
