import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { isConversationMuted, muteChoices } from '@/chat/list/conversationMute';
import { useIsWaiting } from '@/foundation/chat/waitingRows';
import { useEngineData } from '@/foundation/chat/useEngineData';
import { chatSendGuardNotice, type ChatSendBlockReason } from '@/chat/sending/sendGuardNotice';
import {
  toggleConversationMute,
  mutingRow,
  toggleConversationPin,
} from '@/chat/list/conversationActions';
import { useStore } from '@/foundation/flow/store';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { SystemImAvatar } from '@/foundation/ui/people/Avatar';
import { wholeNameStyle } from '@/foundation/ui/people/namesShown';
import { EmptyState, LoadingState } from '@/foundation/ui/page/EmptyState';
import { Icon } from '@/foundation/ui/Icon';
import { ListGroup } from '@/foundation/ui/ListRow';
import { LoadFailed, type LoadedQuery } from '@/foundation/ui/page/Loaded';
import { Page } from '@/foundation/ui/page/Page';
import { SwitchRow } from '@/foundation/ui/SwitchRow';
import { Tappable } from '@/foundation/ui/Tappable';
import { TextPrompt } from '@/foundation/ui/layers/TextPrompt';
import { StoreName } from '@/platform/im/constants';
import { TUIGroupService } from '@/platform/im/engine';
import type { Group } from '@/platform/im/models/groups';
import { changeGroup } from '@/social/groups/groupActions';
import { myGroupPermissions } from '@/social/groups/groupPermissions';
import { GroupFacts } from './GroupFacts';
import { GroupInformation } from './GroupInformation';
import { MemberPermissionsCard } from './MemberPermissionsCard';
import { MembersCard } from './MembersCard';
import { GroupAction } from './GroupAction';

interface GroupDetailsProps {
  /** How the reading of the group's profile stands. A known profile stays on the page when it fails. */
  reading: Pick<LoadedQuery<unknown>, 'error' | 'refetch'>;
}

/** The settings of the open group: its members, its notifications, and the way out. */
export function GroupDetails({ reading }: GroupDetailsProps) {
  const t = useTexts();
  return (
    <Page title={t('ChatSetting.GROUP_DETAILS')}>
      <GroupSetting reading={reading} />
    </Page>
  );
}

type Ending = 'chat.groupDissolved' | 'chat.blockedNotInGroup';

/** Reasons of the chat below, which has found out that the user is no longer in this group. */
const ENDINGS: Partial<Record<ChatSendBlockReason, Ending>> = {
  'group-dissolved': 'chat.groupDissolved',
  'not-in-group': 'chat.blockedNotInGroup',
};

function GroupSetting({ reading }: GroupDetailsProps) {
  const t = useTexts();
  const group = useEngineData(StoreName.GRP, 'currentGroup');
  const conversationID = useEngineData(StoreName.CONV, 'currentConversationID');
  const notice = useStore(chatSendGuardNotice);
  const ending = notice?.conversationID === conversationID && ENDINGS[notice.reason];
  if (ending) return <EmptyState icon="people-outline" title={t(ending)} />;
  if (!group) {
    return reading.error ? (
      <LoadFailed query={reading} failed="loading.pageError" />
    ) : (
      <LoadingState />
    );
  }
  return (
    <>
      <BasicProfile group={group} />
      <MembersCard group={group} />
      <GroupInformation group={group} />
      <GroupQuickSettings />
      <GroupFacts group={group} />
      {myGroupPermissions(group).isLeader && <MemberPermissionsCard group={group} />}
      <GroupAction group={group} />
    </>
  );
}

function BasicProfile({ group }: { group: Group }) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const [isEditing, setEditing] = useState(false);
  const { groupID, name, avatar } = group;
  const { canIUpdateBasicProfile } = myGroupPermissions(group);
  return (
    <View style={[common.card, styles.head]}>
      <SystemImAvatar uri={avatar} name={name} size={64} radius={20} />
      <View style={styles.texts}>
        <Tappable
          disabled={!canIUpdateBasicProfile}
          aria-label={canIUpdateBasicProfile ? t('ChatSetting.EDIT_GROUP_NAME') : name}
          onPress={() => setEditing(true)}
          style={styles.name}
        >
          <Text style={[wholeNameStyle(name, common), styles.shrinks]}>{name}</Text>
          {canIUpdateBasicProfile && (
            <Icon name="create-outline" size={18} color={theme.v9.textSub} />
          )}
        </Tappable>
        <Text selectable numberOfLines={1} style={common.subText}>
          {`ID: ${groupID}`}
        </Text>
      </View>
      <TextPrompt
        visible={isEditing}
        title={t('ChatSetting.EDIT_GROUP_NAME')}
        initialText={name}
        isReplaced
        maxLength={100}
        onClose={() => setEditing(false)}
        onSave={(text) =>
          changeGroup(
            () => TUIGroupService.updateGroupProfile({ groupID, name: text }),
            'groupSetting.groupNameUpdateFailed',
          )
        }
      />
    </View>
  );
}

function GroupQuickSettings() {
  const t = useTexts();
  const conversation = useEngineData(StoreName.CONV, 'currentConversation');
  const { conversationID = '' } = conversation ?? {};
  const isPinning = useIsWaiting(conversationID);
  const isMuting = useIsWaiting(mutingRow(conversationID));
  const isMuted = useStore(muteChoices, () =>
    isConversationMuted(conversationID, conversation ? [conversation] : []),
  );
  if (!conversation) return null;
  return (
    <ListGroup>
      <SwitchRow
        title={t('ChatSetting.MUTE_NOTIFICATIONS')}
        value={isMuted}
        isWaiting={isMuting}
        onChange={() => void toggleConversationMute(conversation)}
      />
      <SwitchRow
        title={t('ChatSetting.PIN_CHAT')}
        value={conversation.isPinned}
        isWaiting={isPinning}
        onChange={() => void toggleConversationPin(conversation)}
      />
    </ListGroup>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: 14 },
  texts: { flex: 1, gap: 4 },
  name: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  shrinks: { flexShrink: 1 },
});
