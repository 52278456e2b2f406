import { useQuery } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import {
  groupSettingsQuery,
  updateGroupSettings,
  type GroupSettings,
} from '@/foundation/api/groups';
import { useIsWaiting, whileRowWaits } from '@/foundation/chat/waitingRows';
import { useTexts } from '@/foundation/i18n/texts';
import { queryClient } from '@/foundation/query/queryClient';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import { SwitchRow } from '@/foundation/ui/SwitchRow';
import type { Group } from '@/platform/im/models/groups';
import { changeGroup, confirmDestructive } from '@/social/groups/groupActions';
import { hasQrCode } from '@/social/groups/groupPermissions';
import { isGroupQrEnabled, setGroupQrEnabled } from '@/social/groups/groupQrStatusStore';

type MemberPermission = 'allowViewMemberProfile' | 'allowMemberContact';

const MEMBER_PERMISSIONS: readonly MemberPermission[] = [
  'allowViewMemberProfile',
  'allowMemberContact',
];

const rowOf = (groupID: string, rule: MemberPermission) => `${rule} ${groupID}`;

function permissionsNote({ allowViewMemberProfile, allowMemberContact }: GroupSettings) {
  if (allowViewMemberProfile) {
    return allowMemberContact
      ? 'groupSetting.memberPermissionsBothOpen'
      : 'groupSetting.memberPermissionsContactClosed';
  }
  return allowMemberContact
    ? 'groupSetting.memberPermissionsProfileClosed'
    : 'groupSetting.memberPermissionsBothClosed';
}

/** Shown at once; a refusal puts back this rule and leaves the other as it is by then. */
async function savePermission(
  groupID: string,
  rule: MemberPermission,
  isAllowed: boolean,
): Promise<void> {
  const { queryKey } = groupSettingsQuery(groupID);
  const show = (value: boolean) =>
    queryClient.setQueryData(queryKey, (known) => known && { ...known, [rule]: value });
  await queryClient.cancelQueries({ queryKey });
  show(isAllowed);
  const save = () => updateGroupSettings(groupID, { [rule]: isAllowed });
  if (!(await changeGroup(save, 'groupSetting.memberPermissionsSaveFailed'))) show(!isAllowed);
}

/** The switches for what members may see of each other; for the owner and admins. */
export function MemberPermissionsCard({ group }: { group: Group }) {
  const { groupID } = group;
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const settings = useQuery({ ...groupSettingsQuery(groupID), staleTime: 0 });
  const rules = settings.data;
  const isWaiting = {
    allowViewMemberProfile: useIsWaiting(rowOf(groupID, 'allowViewMemberProfile')),
    allowMemberContact: useIsWaiting(rowOf(groupID, 'allowMemberContact')),
  };
  // One at a time: on a slow line, two could arrive in the other order.
  const isSaving = isWaiting.allowViewMemberProfile || isWaiting.allowMemberContact;
  return (
    <View style={styles.block}>
      <ListGroup>
        {MEMBER_PERMISSIONS.map((rule) =>
          rules ? (
            <SwitchRow
              key={rule}
              title={t(`groupSetting.${rule}`)}
              value={rules[rule]}
              isWaiting={isWaiting[rule]}
              disabled={isSaving}
              onChange={(isAllowed) =>
                void whileRowWaits(rowOf(groupID, rule), () =>
                  savePermission(groupID, rule, isAllowed),
                )
              }
            />
          ) : (
            <ListRow
              key={rule}
              title={t(`groupSetting.${rule}`)}
              value={settings.isError ? t('loading.retry') : undefined}
              right={settings.isFetching && <ActivityIndicator color={theme.v9.textSub} />}
              onPress={settings.isError ? () => void settings.refetch() : undefined}
            />
          ),
        )}
        {hasQrCode(group) && <GroupDisableQrRow groupID={groupID} />}
      </ListGroup>
      {rules && <Text style={common.cardHint}>{t(permissionsNote(rules))}</Text>}
    </View>
  );
}

/** Only this phone remembers the choice, and the question before it says so. */
function GroupDisableQrRow({ groupID }: { groupID: string }) {
  const t = useTexts();
  const [isHidden, setHidden] = useState(false);
  useEffect(() => {
    void isGroupQrEnabled(groupID).then((isEnabled) => setHidden(!isEnabled));
  }, [groupID]);
  const hide = async (wanted: boolean) => {
    if (await changeGroup(() => setGroupQrEnabled(groupID, !wanted))) setHidden(wanted);
  };
  return (
    <SwitchRow
      title={t('groupSetting.disableGroupQr')}
      value={isHidden}
      onChange={(wanted) => {
        if (!wanted) return void hide(false);
        const question = t('groupSetting.disableGroupQrConfirm');
        confirmDestructive(question, t('common.confirm'), () => void hide(true));
      }}
    />
  );
}

const styles = StyleSheet.create({
  block: { gap: 8 },
});
