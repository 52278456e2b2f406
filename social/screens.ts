import type { Screens } from '@/foundation/navigation/routes';
import { ContactsScreen } from './contacts/ContactsScreen';
import { ChatSettingScreen } from './groups/details/ChatSettingScreen';
import { whenOpened } from '@/foundation/navigation/whenOpened';
import { ProfileScreen } from './profile/ProfileScreen';

/** The pages of this room, by their routes. */
export const socialScreens = {
  ContactsHome: ContactsScreen,
  ContactListDetail: whenOpened(
    async () => (await import('./contacts/ContactListDetailScreen')).ContactListDetailScreen,
  ),
  ChatSetting: ChatSettingScreen,
  GroupMembers: whenOpened(
    async () => (await import('./groups/members/GroupMembersScreen')).GroupMembersScreen,
  ),
  InviteToGroup: whenOpened(
    async () => (await import('./groups/joining/InviteToGroupScreen')).InviteToGroupScreen,
  ),
  GroupApplication: whenOpened(
    async () => (await import('./groups/joining/GroupApplicationScreen')).GroupApplicationScreen,
  ),
  SearchJoinGroup: whenOpened(
    async () => (await import('./groups/joining/SearchJoinGroupScreen')).SearchJoinGroupScreen,
  ),
  GroupAnnouncementDetail: whenOpened(
    async () =>
      (await import('./groups/announcement/GroupAnnouncementDetailScreen'))
        .GroupAnnouncementDetailScreen,
  ),
  GroupAnnouncementEditor: whenOpened(
    async () =>
      (await import('./groups/announcement/GroupAnnouncementEditorScreen'))
        .GroupAnnouncementEditorScreen,
  ),
  ProfileHome: ProfileScreen,
  GroupQRCode: whenOpened(async () => (await import('./qr/GroupQRCodeScreen')).GroupQRCodeScreen),
  MyQRCode: whenOpened(async () => (await import('./qr/MyQRCodeScreen')).MyQRCodeScreen),
  ScanQR: whenOpened(async () => (await import('./qr/ScanQRScreen')).ScanQRScreen),
} satisfies Screens;
