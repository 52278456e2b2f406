import type { ExpoConfig } from 'expo/config';
import { withMainActivity, type ConfigPlugin } from 'expo/config-plugins';

/** The Android activity starts the component that `index.ts` registers. */
const withVornaComponent: ConfigPlugin = (app) =>
  withMainActivity(app, (activity) => {
    const { contents } = activity.modResults;
    activity.modResults.contents = contents.replace('String = "main"', 'String = "Vorna"');
    return activity;
  });

const VERSION = '0.0.13';
const VERSION_CODE = 13;

/** What the app reads on a phone; by default it talks to the services of `npm start`. */
const appConfig = {
  API_BASE_URL: process.env.VORNA_API_URL ?? 'http://localhost:4601',
  CHAT_API_BASE_URL: process.env.VORNA_API_URL ?? 'http://localhost:4601',
  WEB_LOGIN_BASE_URL: process.env.VORNA_WEB_URL ?? 'http://localhost:4602',
  APP_CHANNEL: process.env.VORNA_CHANNEL ?? 'dev',
  APP_DISPLAY_NAME: 'Vorna',
  APP_VERSION_NAME: VERSION,
  APP_VERSION_CODE: VERSION_CODE,
};

const config: ExpoConfig = {
  name: 'Vorna',
  slug: 'vorna',
  version: VERSION,
  extra: { appConfig },
  scheme: 'vorna',
  orientation: 'portrait',
  userInterfaceStyle: 'automatic',
  platforms: ['android', 'web'],
  icon: './assets/brand/app-icon.png',
  android: {
    package: process.env.ANDROID_APPLICATION_ID ?? 'app.vorna',
    versionCode: VERSION_CODE,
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
