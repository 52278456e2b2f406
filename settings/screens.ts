import type { ComponentType } from 'react';
import { AboutUsScreen } from './AboutUsScreen';
import { AllSettingsScreen } from './AllSettingsScreen';
import { GeneralSettingsScreen } from './GeneralSettingsScreen';
import { ProfileScreen } from './ProfileScreen';
import { StorageSettingsScreen } from './StorageSettingsScreen';
import { ThemeModeScreen } from './ThemeModeScreen';

/** The screens of this room, by their routes. */
export const settingsScreens: Record<string, ComponentType> = {
  ProfileHome: ProfileScreen,
  AllSettings: AllSettingsScreen,
  GeneralSettings: GeneralSettingsScreen,
  ThemeMode: ThemeModeScreen,
  StorageSettings: StorageSettingsScreen,
  AboutUs: AboutUsScreen,
};
