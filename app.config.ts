import type { ExpoConfig } from 'expo/config';

const config: ExpoConfig = {
  name: 'Vorna',
  slug: 'vorna',
  version: '0.0.13',
  scheme: 'vorna',
  orientation: 'portrait',
  userInterfaceStyle: 'automatic',
  platforms: ['android', 'web'],
  android: { package: process.env.ANDROID_APPLICATION_ID ?? 'app.vorna', versionCode: 13 },
  web: { bundler: 'metro', output: 'single' },
  experiments: { reactCompiler: true },
  plugins: ['expo-secure-store', 'expo-asset', 'expo-font'],
};

export default config;
