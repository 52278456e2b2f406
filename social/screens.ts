import type { Screens } from '@/foundation/navigation/routes';
import { ContactsScreen } from './contacts/ContactsScreen';
import { ChatSettingScreen } from './groups/details/ChatSettingScreen';
import { lazyScreen } from '@/foundation/navigation/lazyScreen';
import { ProfileScreen } from './profile/ProfileScreen';

/** The pages of this room, by their routes. */
export const socialScreens = {
  ContactsHome: ContactsScreen,
  ContactListDetail: lazyScreen(
    async () => (await import('./contacts/ContactListDetailScreen')).ContactListDetailScreen,
  ),
  ChatSetting: ChatSettingScreen,
  GroupMembers: lazyScreen(
    async () => (await import('./groups/members/GroupMembersScreen')).GroupMembersScreen,
  ),
  InviteToGroup: lazyScreen(
    async () => (await import('./groups/joining/InviteToGroupScreen')).InviteToGroupScreen,
  ),
  GroupApplication: lazyScreen(
    async () => (await import('./groups/joining/GroupApplicationScreen')).GroupApplicationScreen,
  ),
  SearchJoinGroup: lazyScreen(
    async () => (await import('./groups/joining/SearchJoinGroupScreen')).SearchJoinGroupScreen,
  ),
  GroupAnnouncementDetail: lazyScreen(
    async () =>
      (await import('./groups/announcement/GroupAnnouncementDetailScreen'))
        .GroupAnnouncementDetailScreen,
  ),
  GroupAnnouncementEditor: lazyScreen(
    async () =>
      (await import('./groups/announcement/GroupAnnouncementEditorScreen'))
        .GroupAnnouncementEditorScreen,
  ),
  ProfileHome: ProfileScreen,
  GroupQRCode: lazyScreen(async () => (await import('./qr/GroupQRCodeScreen')).GroupQRCodeScreen),
  MyQRCode: lazyScreen(async () => (await import('./qr/MyQRCodeScreen')).MyQRCodeScreen),
  ScanQR: lazyScreen(async () => (await import('./qr/ScanQRScreen')).ScanQRScreen),
} satisfies Screens;
