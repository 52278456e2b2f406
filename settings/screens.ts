import type { Screens } from '@/foundation/navigation/routes';
import { AboutUsScreen } from './AboutUsScreen';
import { AccountSettingsScreen } from './AccountSettingsScreen';
import { AllSettingsScreen } from './AllSettingsScreen';
import { GeneralSettingsScreen } from './GeneralSettingsScreen';
import { MessageNotificationScreen } from './MessageNotificationScreen';
import { PrivacySettingsScreen } from './PrivacySettingsScreen';
import { StorageSettingsScreen } from './StorageSettingsScreen';
import { ThemeModeScreen } from './ThemeModeScreen';

/** The pages of this room, by their routes. */
export const settingsScreens = {
  AllSettings: AllSettingsScreen,
  AccountSettings: AccountSettingsScreen,
  GeneralSettings: GeneralSettingsScreen,
  ThemeMode: ThemeModeScreen,
  MessageNotification: MessageNotificationScreen,
  PrivacySettings: PrivacySettingsScreen,
  StorageSettings: StorageSettingsScreen,
  AboutUs: AboutUsScreen,
} satisfies Screens;
