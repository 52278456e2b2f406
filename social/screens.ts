import type { Screens } from '@/foundation/navigation/routes';
import { ContactsScreen } from './contacts/ContactsScreen';
import { ChatSettingScreen } from './groups/ChatSettingScreen';
import { GroupAnnouncementDetailScreen } from './groups/GroupAnnouncementDetailScreen';
import { InviteToGroupScreen } from './groups/InviteToGroupScreen';
import { whenOpened } from '@/foundation/navigation/whenOpened';
import { ProfileScreen } from './profile/ProfileScreen';

/** The pages of this room, by their routes. */
export const socialScreens = {
  ContactsHome: ContactsScreen,
  ContactListDetail: whenOpened(
    async () => (await import('./contacts/ContactListDetailScreen')).ContactListDetailScreen,
  ),
  ChatSetting: ChatSettingScreen,
  InviteToGroup: InviteToGroupScreen,
  GroupAnnouncementDetail: GroupAnnouncementDetailScreen,
  ProfileHome: ProfileScreen,
  GroupQRCode: whenOpened(async () => (await import('./qr/GroupQRCodeScreen')).GroupQRCodeScreen),
  MyQRCode: whenOpened(async () => (await import('./qr/MyQRCodeScreen')).MyQRCodeScreen),
  ScanQR: whenOpened(async () => (await import('./qr/ScanQRScreen')).ScanQRScreen),
} satisfies Screens;
