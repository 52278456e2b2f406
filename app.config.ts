import type { ExpoConfig } from 'expo/config';
import {
  AndroidConfig,
  withAndroidManifest,
  withAndroidStyles,
  withGradleProperties,
  withMainActivity,
  withMainApplication,
  type ConfigPlugin,
} from 'expo/config-plugins';
import { version, versionCode } from './package.json';

const AT_START = `
    // The system brings an app back with the link that once started it: that was dealt with then.
    val flags = intent.flags and Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY
    if (savedInstanceState != null || flags != 0) intent = Intent(Intent.ACTION_MAIN)`;

const ON_LINK = `
  /** A link, such as a wallet's answer, may come before the app is ready, which asks for it later. */
  override fun onNewIntent(intent: Intent) {
    setIntent(intent)
    super.onNewIntent(intent)
  }
`;

function replaced(text: string, part: string, by: string): string {
  if (!text.includes(part)) throw new Error(`MainActivity has no ${part}`);
  return text.replace(part, by);
}

/** The Android activity starts the component that `index.ts` registers, and keeps the newest link. */
const withActivity: ConfigPlugin = (app) =>
  withMainActivity(app, (activity) => {
    const { contents } = activity.modResults;
    if (contents.includes(ON_LINK)) return activity;
    const [create, base] = ['onCreate(savedInstanceState: Bundle?) {', ': ReactActivity() {'];
    const changes = [
      ['String = "main"', 'String = "Vorna"'],
      ['import android.os.Build\n', 'import android.content.Intent\nimport android.os.Build\n'],
      [create, create + AT_START],
      [base, base + ON_LINK],
    ] as const;
    activity.modResults.contents = changes.reduce(
      (text, [part, by]) => replaced(text, part, by),
      contents,
    );
    return activity;
  });

/** Calls and lives need their engine before React Native starts. */
const withRooms: ConfigPlugin = (app) =>
  withMainApplication(app, (application) => {
    const { contents } = application.modResults;
    const start = 'super.onCreate()';
    if (!contents.includes(start)) throw new Error('MainApplication has no onCreate to extend.');
    application.modResults.contents = contents.includes('LiveKitReactNative')
      ? contents
      : contents
          .replace(start, `${start}\n    LiveKitReactNative.setup(this)`)
          .replace(/^import android/m, 'import com.livekit.reactnative.LiveKitReactNative\n$&');
    return application;
  });

const GRADLE = {
  // Notification channels, services and ringing as `modules/app-config` uses them came with Android 8.
  'android.minSdkVersion': '26',
  // With the usual 6 MB, a dozen long histories that were forwarded leave no room for payments under way.
  AsyncStorage_db_size_in_MB: '64',
};

const withGradleSettings: ConfigPlugin = (app) =>
  withGradleProperties(app, (gradle) => {
    const others = gradle.modResults.filter(
      (one) => one.type !== 'property' || !(one.key in GRADLE),
    );
    const own = Object.entries(GRADLE).map(([key, value]) => ({
      type: 'property' as const,
      key,
      value,
    }));
    gradle.modResults = [...others, ...own];
    return gradle;
  });

const BRAND = '#0067FE';

/** Colours what Android draws itself: the background until the app's first frame, cursors and spinners. */
const withBrandColours: ConfigPlugin = (app) =>
  withAndroidStyles(app, (styles) => {
    const colours = [
      ['Theme.App.SplashScreen', 'android:windowBackground'],
      ['AppTheme', 'android:windowBackground'],
      ['AppTheme', 'colorAccent'],
    ] as const;
    for (const [theme, name] of colours) {
      const parent = { name: theme };
      styles.modResults = AndroidConfig.Styles.assignStylesValue(styles.modResults, {
        add: true,
        parent,
        name,
        value: '@color/iconBackground',
      });
    }
    return styles;
  });

/** Links for which the app asks first whether another one takes them; Android answers only for those named here. */
const ASKED_FOR = ['mailto', 'okxweb3'];

const withQuestions: ConfigPlugin = (app) =>
  withAndroidManifest(app, (manifest) => {
    const queries = ASKED_FOR.map((scheme) => ({
      action: [{ $: { 'android:name': 'android.intent.action.VIEW' } }],
      data: [{ $: { 'android:scheme': scheme } }],
    }));
    const [first = {}, ...others] = manifest.modResults.manifest.queries ?? [];
    const asked = { ...first, intent: [...(first.intent ?? []), ...queries] };
    manifest.modResults.manifest.queries = [asked, ...others];
    return manifest;
  });

/** Android refuses addresses without encryption, such as those of a developer's machine, unless the app allows them. */
const withPlainAddresses: ConfigPlugin = (app) =>
  withAndroidManifest(app, (manifest) => {
    const { $: application } = AndroidConfig.Manifest.getMainApplicationOrThrow(
      manifest.modResults,
    );
    const isPlain = [apiHost, webHost].some((host) => host.startsWith('http:'));
    if (isPlain) application['android:usesCleartextTraffic'] = 'true';
    return manifest;
  });

const apiHost = process.env.VORNA_API_URL ?? 'http://localhost:4601';
const webHost = process.env.VORNA_WEB_URL ?? 'http://localhost:4602';

/** Settings that a build takes from variables of the same name; what is unset has its default in the app. */
const FROM_ENVIRONMENT = [
  ...['USER_CENTER_APP_NAME', 'CHAT_API_MODEL_ID', 'WEB_LOGIN_FALLBACK_URL'],
  ...['IM_SERVICE_URL', 'PUBLIC_PICTURE_BASE_URL', 'FILE_HOSTS'],
  ...['GOOGLE_WEB_CLIENT_ID', 'GOOGLE_IOS_CLIENT_ID'],
  ...['WEB3AUTH_NETWORK', 'WEB3AUTH_CLIENT_ID', 'WEB3AUTH_REDIRECT_URL'],
  ...[
    'LIVEKIT_CALL_ENABLED',
    'LIVEKIT_LIVE_ENABLED',
    'GIFT_FEATURE_ENABLED',
    'WALLET_RELAY_PROJECT',
  ],
];

/** The settings that the app reads on a phone; by default it talks to the services of `npm start`. */
const appConfig = {
  API_BASE_URL: apiHost,
  CHAT_API_BASE_URL: process.env.CHAT_API_BASE_URL ?? apiHost,
  CHAT_API_HAS_MODEL: Boolean(process.env.CHAT_API_BASE_URL ?? process.env.VORNA_AI_URL),
  WEB_LOGIN_BASE_URL: webHost,
  TENCENT_PUSH_SDK_APP_ID: process.env.TENCENT_PUSH_SDK_APP_ID ?? 1400000001,
  TENCENT_PUSH_APP_KEY: process.env.TENCENT_PUSH_APP_KEY ?? 'local-push',
  APP_CHANNEL: process.env.VORNA_CHANNEL ?? 'dev',
  APP_DISPLAY_NAME: 'Vorna',
  APP_VERSION_NAME: version,
  APP_VERSION_CODE: versionCode,
  ...Object.fromEntries(FROM_ENVIRONMENT.map((name) => [name, process.env[name]])),
};

/** A page of ours that the app opens itself. */
function opensInApp(host: string, path: Record<string, string>) {
  const { protocol, hostname, port } = new URL(host);
  return { scheme: protocol.slice(0, -1), host: hostname, ...(port && { port }), ...path };
}

const config: ExpoConfig = {
  name: 'Vorna',
  slug: 'vorna',
  version,
  extra: { appConfig },
  scheme: 'vorna',
  orientation: 'portrait',
  userInterfaceStyle: 'automatic',
  platforms: ['android', 'web'],
  icon: './assets/brand/app-icon.png',
  primaryColor: BRAND,
  android: {
    package: process.env.ANDROID_APPLICATION_ID ?? 'app.vorna',
    versionCode,
    // The stored data identify this phone: restored on another one, both would pass for the same.
    allowBackup: false,
    // With it, Firebase brings messages while the app is closed.
    googleServicesFile: process.env.GOOGLE_SERVICES_JSON,
    // The permissions for notifications and for calls in the background are in `modules/app-config`.
    permissions: [
      // Voice messages, calls and lives.
      'android.permission.RECORD_AUDIO',
      // Pictures for chats, codes to scan, video calls and lives.
      'android.permission.CAMERA',
    ],
    // Packages ask for them: for notifications at a set time, and to look into the album.
    blockedPermissions: [
      'android.permission.RECEIVE_BOOT_COMPLETED',
      'android.permission.READ_MEDIA_VISUAL_USER_SELECTED',
    ],
    intentFilters: [
      {
        action: 'VIEW',
        autoVerify: true,
        category: ['BROWSABLE', 'DEFAULT'],
        data: [
          opensInApp(webHost, { path: '/invite' }),
          opensInApp(webHost, { path: '/okx/login/callback' }),
        ],
      },
      {
        action: 'VIEW',
        autoVerify: true,
        category: ['BROWSABLE', 'DEFAULT'],
        data: [opensInApp(apiHost, { pathPattern: '/api/live/replays/.*/share/view' })],
      },
    ],
    adaptiveIcon: {
      foregroundImage: './assets/brand/adaptive-icon.png',
      monochromeImage: './assets/brand/adaptive-icon.png',
      backgroundColor: BRAND,
    },
  },
  web: { bundler: 'metro', output: 'single', favicon: './assets/brand/favicon.png' },
  experiments: { reactCompiler: true },
  plugins: [
    'expo-secure-store',
    'expo-asset',
    'expo-font',
    'expo-camera',
    // Pictures are saved, and chosen with the system's own picker: neither needs to see the album.
    ['expo-media-library', { granularPermissions: [] }],
  ],
};

export default [
  withActivity,
  withRooms,
  withGradleSettings,
  withQuestions,
  withPlainAddresses,
  withBrandColours,
].reduce((app, plugin) => plugin(app), config);
