import { useNavigation } from '@react-navigation/native';
import { useGroupApplications } from '@/chat/notices/groupApplications';
import { useTexts } from '@/foundation/i18n/texts';
import { Badge } from '@/foundation/ui/Badge';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import { TYPES } from '@/platform/im/constants';
import type { Group } from '@/platform/im/models/groups';
import { hasQrCode, myGroupPermissions } from '@/social/groups/groupPermissions';

/** The group's own pages. */
export function GroupInformation({ group }: { group: Group }) {
  const t = useTexts();
  const navigation = useNavigation();
  const { groupID, name, avatar } = group;
  const waiting = useGroupApplications(groupID).length;
  const conversationID = TYPES.CONV_GROUP + groupID;
  return (
    <ListGroup>
      {myGroupPermissions(group).isLeader && (
        <ListRow
          icon="person-circle-outline"
          title={t('groupSetting.groupApplication')}
          right={waiting > 0 && <Badge value={waiting > 99 ? '99+' : String(waiting)} />}
          chevron
          onPress={() => navigation.navigate('GroupApplication', { groupID })}
        />
      )}
      <ListRow
        icon="megaphone-outline"
        title={t('groupAnnouncement.title')}
        chevron
        onPress={() => navigation.navigate('GroupAnnouncementDetail', { groupID })}
      />
      {hasQrCode(group) && (
        <ListRow
          icon="qr-code-outline"
          title={t('groupSetting.groupQrCode')}
          chevron
          onPress={() => navigation.navigate('GroupQRCode', { groupID, name, avatar })}
        />
      )}
      <ListRow
        icon="search-outline"
        title={t('groupSetting.searchChatContent')}
        chevron
        onPress={() => navigation.navigate('ChatSearch', { conversationID })}
      />
    </ListGroup>
  );
}
