import type { Screens } from '@/foundation/navigation/routes';
import { AboutUsScreen } from './AboutUsScreen';
import { AllSettingsScreen } from './AllSettingsScreen';
import { GeneralSettingsScreen } from './GeneralSettingsScreen';
import { PrivacySettingsScreen } from './PrivacySettingsScreen';
import { StorageSettingsScreen } from './StorageSettingsScreen';
import { ThemeModeScreen } from './ThemeModeScreen';

/** The pages of this room, by their routes. */
export const settingsScreens = {
  AllSettings: AllSettingsScreen,
  GeneralSettings: GeneralSettingsScreen,
  ThemeMode: ThemeModeScreen,
  PrivacySettings: PrivacySettingsScreen,
  StorageSettings: StorageSettingsScreen,
  AboutUs: AboutUsScreen,
} satisfies Screens;
