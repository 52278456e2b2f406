/*
 * Stands in for the native side that the app's JavaScript calls, and installs it on `app` for the
 * app to look up by module name. Requests, sockets, storage and timers go on to `host`; results
 * return through `emit` as events, or through `call` and the callbacks that the app handed over.
 * The maps below keep what is still open by the id that the app chose, so that a later stop, send
 * or abort can find it.
 */
import { btoa } from './engine';
import { emit } from './events';
import { app, call, decode, encode, host, nothing, type Native } from './host';
import { media } from './media';
import { elements } from './screen';

const always = (constants: object) => ({ getConstants: () => constants });
/**
 * Sizes here are physical pixels: divided by the scale of 3 they give 390 by 844, which is the
 * frame that RNCSafeAreaContext reports. Change them together, or the app gets two different
 * window sizes.
 */
const DISPLAY = { width: 1170, height: 2532, scale: 3, fontScale: 1, densityDpi: 480 };
const INSETS = { top: 24, right: 0, bottom: 24, left: 0 };

const lines = new Map<number, ReturnType<typeof host.connect>>();
const requests = new Map<number, () => void>();
/**
 * Being in this map means that an animation still has to report its end. Whoever deletes the entry
 * makes that report, so `done` is called once.
 */
const animations = new Map<number, (end: object) => void>();

const networkState = () => {
  const isConnected = host.hasNetwork();
  return { type: isConnected ? 'wifi' : 'none', isConnected, details: {} };
};
export const networkChanged = () => emit('netInfo.networkStatusDidChange', networkState());

/**
 * The disk also holds entries such as `headphones` and `is loud`. The prefix keeps the app's own
 * keys apart from them: `theme` is stored as `storage theme`.
 */
const storageKey = (key: string) => `storage ${key}`;

/** The native modules that the app depends on. Functions that are not named here do nothing. */
const MODULES: Record<string, Native> = {
  PlatformConstants: always({
    ...{ Version: 35, Release: '15', uiMode: 'normal', Brand: 'google', Model: 'Pixel' },
    reactNativeVersion: { major: 0, minor: 86, patch: 0 },
  }),
  DeviceInfo: always({
    Dimensions: { windowPhysicalPixels: DISPLAY, screenPhysicalPixels: DISPLAY },
    isEdgeToEdge: true,
  }),
  SourceCode: always({ scriptURL: 'assets://index.android.bundle' }),
  AppState: always({ initialAppState: 'active' }),
  Appearance: { getColorScheme: () => 'light' },
  I18nManager: always({ isRTL: false }),
  StatusBarManager: always({ HEIGHT: INSETS.top }),
  RNCSafeAreaContext: always({
    initialWindowMetrics: { insets: INSETS, frame: { x: 0, y: 0, width: 390, height: 844 } },
  }),
  RNGoogleSignin: always({}),
  KeyboardController: always({ keyboardBorderRadius: 0 }),
  DialogManagerAndroid: always({}),
  WebRTCModule: media,
  LivekitReactNativeModule: {
    // Only the presence of the key counts, not its value, and it is looked up at each call, so
    // headphones can come and go while the app runs.
    getAudioOutputs: async () => ['speaker', ...(host.disk.has('headphones') ? ['headset'] : [])],
  },
  InCallManager: {
    setSpeakerphoneOn: (isOn: boolean) => void host.disk.set('is loud', String(isOn)),
  },
  BlobModule: always({ BLOB_URI_SCHEME: 'content', BLOB_URI_HOST: null }),
  ImageLoader: { getSize: async () => ({ width: 100, height: 80 }) },
  IntentAndroid: {
    getInitialURL: async () => host.startedBy,
    canOpenURL: async () => true,
    async openURL(url: string) {
      if (!host.open(url)) throw new Error(`No app takes ${url}`);
    },
  },
  RNCNetInfo: { getCurrentState: async () => networkState() },
  ExceptionsManager: {
    // Level 3 is the lowest that the host of `Phone` adds to its `errors`, so an exception
    // reported here shows up in a failing test.
    reportException: ({ message }: { message: string }) => host.log(3, message),
  },
  PermissionsAndroid: {
    checkPermission: async () => true,
    requestPermission: async () => 'granted',
  },
  RNGestureHandlerModule: { install: () => true },
  NativeDOMCxx: elements,
  NativeMicrotasksCxx: {
    queueMicrotask: (run: () => void) => void Promise.resolve().then(() => call(run)),
  },
  NativeIdleCallbacksCxx: {
    // The time left is always 40 ms, so work that checks it never sees it run out. The timer's
    // number is returned because `cancelIdleCallback` hands it to `host.forget`.
    requestIdleCallback: (run: () => void) =>
      host.later(() => call(run, { didTimeout: false, timeRemaining: () => 40 }), 5),
    cancelIdleCallback: host.forget,
  },
  NativeAnimatedModule: {
    queueAndExecuteBatchedOperations: undefined,
    startAnimatingNode(id: number, _node: number, config: Native, done: (end: object) => void) {
      // An endless animation is not registered, so it never reports an end, not even when it is
      // stopped.
      if (config.iterations === -1) return;
      animations.set(id, done);
      // Each frame counts for 16 ms: 30 frames end after 480 ms, and a config without frames after
      // 320 ms.
      const length = 16 * (config.frames?.length ?? 20);
      // After a stop the timer still fires, but `delete` then gives false and `done` is not called
      // a second time.
      const end = () => animations.delete(id) && call(done, { finished: true, value: 1 });
      host.later(end, length);
    },
    stopAnimation(id: number) {
      // The callback has to be read before `delete` removes it. For an id that has already ended,
      // nothing is called.
      const done = animations.get(id);
      if (animations.delete(id)) call(done ?? nothing, { finished: false, value: 0 });
    },
  },
  Networking: {
    sendRequest(...given: Native[]) {
      const [method, url, id, headers, { string = '' }, type] = given;
      // Empty text becomes undefined, because `fetch` rejects a GET request that has a body, even
      // an empty one.
      const body = encode(string) || undefined;
      const done = (answer: Parameters<Parameters<typeof host.http>[1]>[0]) => {
        // A string in place of an answer is the error text. The request then completes with it,
        // without any response or data event.
        if (typeof answer === 'string') {
          return emit('didCompleteNetworkResponse', [id, answer, false]);
        }
        const received = Object.fromEntries(answer.headers);
        // Status and headers go first, then the data, and completion last, since completion tells
        // the app that nothing more follows. Null there means no error.
        emit('didReceiveNetworkResponse', [id, answer.status, received, url]);
        // The body holds one character per byte. Only a `text` request gets it decoded; other
        // types get base64, which carries bytes unharmed.
        const data = type === 'text' ? decode(answer.body) : btoa(answer.body);
        emit('didReceiveNetworkData', [id, data]);
        emit('didCompleteNetworkResponse', [id, null]);
      };
      requests.set(id, host.http({ method, url, headers, body }, done));
    },
    // The entry is the function that `host.http` returned. Aborting makes the host's fetch reject,
    // so the app still gets a completion event, with the error text.
    abortRequest: (id: number) => requests.get(id)?.(),
  },
  WebSocketModule: {
    connect(url: string, _protocols: unknown, _options: unknown, id: number) {
      // Besides `open` and `close` the host reports `text` and `binary`, which are passed on as
      // the message type. Binary data is base64 in both directions.
      const line = host.connect(url, (event, data) => {
        if (event === 'open') emit('websocketOpen', { id, protocol: '' });
        else if (event === 'close') emit('websocketClosed', { id, code: 1000, reason: data });
        else emit('websocketMessage', { id, type: event, data });
      });
      lines.set(id, line);
    },
    send: (text: string, id: number) => lines.get(id)?.send(text),
    sendBinary: (base64: string, id: number) => lines.get(id)?.sendBinary(base64),
    close: (_code: number, _reason: string, id: number) => lines.get(id)?.close(),
  },
  RNCAsyncStorage: {
    // Callbacks take the error first, hence the leading null. A key that was never stored gives a
    // pair such as `["theme", null]`, while an empty string is kept as it is.
    multiGet(keys: string[], done: Native) {
      done(
        null,
        keys.map((key) => [key, host.disk.get(storageKey(key)) ?? null]),
      );
    },
    multiSet(pairs: [string, string][], done: Native) {
      for (const [key, value] of pairs) host.disk.set(storageKey(key), value);
      done(null);
    },
    multiRemove(keys: string[], done: Native) {
      for (const key of keys) host.disk.delete(storageKey(key));
      done(null);
    },
    getAllKeys(done: Native) {
      // `storageKey('')` is the bare prefix of 8 characters. `storage theme` passes the filter and
      // comes back as `theme`, while `is loud` is left out.
      const [prefix, keys] = [storageKey(''), [...host.disk.keys()]];
      done(
        null,
        keys.filter((key) => key.startsWith(prefix)).map((key) => key.slice(prefix.length)),
      );
    },
  },
};

/** They are there, and the app can do without their answers. */
const QUIET =
  /^(AccessibilityInfo|DeviceEventManager|FileReaderModule|NativeReactNativeFeatureFlagsCxx|RN(CWebView|SVGSvgView|SVGRenderable)Module|RNViewShot|SoundManager|Vibration|WorkletsModule)$/;

/**
 * Keeps one proxy for each module, so that the app gets the same object each time it asks for a
 * name.
 */
const loaded = new Map<string, Native>();
app.nativeModuleProxy = new Proxy(
  {},
  {
    get(_none, name: string) {
      // A module in `MODULES` wins, a quiet one is an empty object whose functions do nothing, and
      // any other name gives null, by which the app can tell that it is absent.
      const module = MODULES[name] ?? (QUIET.test(name) ? {} : null);
      if (module && !loaded.has(name)) {
        // The test is `in` and not the value, so a member set to undefined, as in
        // NativeAnimatedModule, stays undefined instead of turning into a function that does
        // nothing.
        const member = (_module: object, key: string) => (key in module ? module[key] : nothing);
        loaded.set(name, new Proxy({}, { get: member }));
      }
      return loaded.get(name) ?? null;
    },
  },
);
app.__nativeComponentRegistry__hasComponent = (name: string) => !/Masked|Overlay/.test(name);
app.RN$LegacyInterop_UIManager_getConstants = () => ({});
/** The one view of an older kind: it says what it takes only when it is asked. */
const PICTURE = { NativeProps: { streamURL: 'String', mirror: 'boolean', zOrder: 'number' } };
app.RN$LegacyInterop_UIManager_getConstantsForViewManager = (name: string) =>
  name === 'RTCVideoView' ? PICTURE : undefined;
app.RN$LegacyInterop_UIManager_getDefaultEventTypes = () => ({});
