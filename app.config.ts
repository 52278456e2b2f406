import type { ExpoConfig } from 'expo/config';
import { withMainActivity, type ConfigPlugin } from 'expo/config-plugins';

/** The Android activity starts the component that `index.ts` registers. */
const withVornaComponent: ConfigPlugin = (app) =>
  withMainActivity(app, (activity) => {
    const { contents } = activity.modResults;
    activity.modResults.contents = contents.replace('String = "main"', 'String = "Vorna"');
    return activity;
  });

const config: ExpoConfig = {
  name: 'Vorna',
  slug: 'vorna',
  version: '0.0.13',
  scheme: 'vorna',
  orientation: 'portrait',
  userInterfaceStyle: 'automatic',
  platforms: ['android', 'web'],
  icon: './assets/brand/app-icon.png',
  android: {
    package: process.env.ANDROID_APPLICATION_ID ?? 'app.vorna',
    versionCode: 13,
    permissions: ['android.permission.RECORD_AUDIO'],
    adaptiveIcon: {
      foregroundImage: './assets/brand/adaptive-icon.png',
      monochromeImage: './assets/brand/adaptive-icon.png',
      backgroundColor: '#0067FE',
    },
  },
  web: { bundler: 'metro', output: 'single', favicon: './assets/brand/favicon.png' },
  experiments: { reactCompiler: true },
  plugins: ['expo-secure-store', 'expo-asset', 'expo-font'],
};

export default withVornaComponent(config);
