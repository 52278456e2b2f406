/*
 * Plays the native side of the Expo modules. For each module read from the Kotlin sources it
 * builds an event emitter with the members named there, answered from `MODULES`, or from `OBJECTS`
 * for members of native classes. Whatever has to last, such as files, secrets, notifications and
 * the push address, lies in `host.disk` under prefixed or fixed keys, so a restarted app finds it
 * again. The exported functions act as the phone's user or system: they change the disk first and
 * then emit the event that a running app hears.
 */
import type { NativeParts } from '@/tests/phone/expoModules';
import { app, binaryOf, bytesOf, decode, encode, host, type HttpAnswer, type Native } from './host';
import { btoa } from './engine';
import { emit } from './events';

class EventEmitter {
  private readonly heard = new Map<string, Set<(...data: unknown[]) => void>>();
  addListener(event: string, listener: (...data: unknown[]) => void) {
    const all = this.heard.get(event) ?? new Set();
    this.heard.set(event, all.add(listener));
    return { remove: () => all.delete(listener) };
  }
  removeListener(event: string, listener: (...data: unknown[]) => void) {
    this.heard.get(event)?.delete(listener);
  }
  emit(event: string, ...data: unknown[]) {
    // The copy lets listeners remove themselves or add others during the round without changing
    // who is called in it.
    for (const listener of [...(this.heard.get(event) ?? [])]) listener(...data);
  }
}
class SharedObject extends EventEmitter {
  /** The arguments of its constructor. */
  given: Native[];
  /**
   * The arguments are kept as they came, and the answers in `OBJECTS` read them as the object's
   * state: a file's address is `given[0]`.
   */
  constructor(...given: unknown[]) {
    super();
    this.given = given;
  }
  release() {}
}

const CACHE = 'file:///data/user/0/app.vorna/cache/';
export const PICTURE = `${CACHE}picture.png`;
/**
 * The prefix separates files from the secrets, downloads and notifications in the same map.
 * Contents have one character for each byte.
 */
const fileKey = (address: string) => `file ${address}`;
const contentOf = (address: string) => host.disk.get(fileKey(address));
host.disk.set(fileKey(PICTURE), '\x89PNG');
const DOCUMENT = `${CACHE}notes.txt`;
// These are 14 characters of one byte each, which has to agree with the `size` that the document
// picker reports.
host.disk.set(fileKey(DOCUMENT), 'Milk and bread');
const PHOTO = `${CACHE}ImagePicker/photo.jpeg`;

/**
 * A text in place of an answer means that the request failed, and rejects. An answer with an error
 * status, such as 404, still resolves.
 */
const fetched = (request: Parameters<typeof host.http>[0]) =>
  new Promise<HttpAnswer>((resolve, reject) =>
    host.http(request, (answer) =>
      typeof answer === 'string' ? reject(new Error(answer)) : resolve(answer),
    ),
  );

const secretKey = (key: string) => `secret ${key}`;
/** The call that the phone rings for, and what was then chosen; both outlive the app. */
const CALL = 'notification of a call';
const CHOICE = 'choice on a call';
/** Where Firebase reaches this phone. */
const ADDRESS = 'address of this phone';
/** The files on disk for the latest notification of a message, and for the one that was tapped. */
const NOTICE = 'notification of a message';
const TAPPED = 'tapped notification';
/**
 * Wraps the stored content in the nesting that Expo gives a notification response. Without a tap
 * the result is undefined.
 */
const tapped = () => {
  const content = host.disk.get(TAPPED);
  return content && { notification: { request: { content: JSON.parse(content) } } };
};
const granted = async () => ({ granted: true, status: 'granted', canAskAgain: true });

/** Answers by "Module.function"; other functions give nothing back. */
const MODULES: Record<string, Native> = {
  'ExponentConstants.manifest': JSON.parse(host.manifest),
  'ExponentConstants.executionEnvironment': 'bare',
  'ExpoCrypto.getRandomValues': (into: Uint8Array) =>
    into.forEach((_byte, at) => (into[at] = 256 * Math.random())),
  'ExpoLocalization.getLocales': () => [{ languageTag: 'en-US' }],
  'ExpoSecureStore.getValueWithKeyAsync': async (key: string) =>
    host.disk.get(secretKey(key)) ?? null,
  'ExpoSecureStore.setValueWithKeyAsync': async (value: string, key: string) =>
    void host.disk.set(secretKey(key), value),
  'ExpoSecureStore.deleteValueWithKeyAsync': async (key: string) =>
    void host.disk.delete(secretKey(key)),
  async 'AppConfig.showIncomingCallNotification'(...given: string[]) {
    const [callId, peerImUserId, mediaType, callerName] = given;
    host.disk.set(CALL, JSON.stringify({ callId, peerImUserId, mediaType, callerName }));
    return { posted: true, fullScreen: true, canLaunch: true, reason: 'ok' };
  },
  'AppConfig.cancelIncomingCallNotification': async () => void host.disk.delete(CALL),
  // Reading also removes the choice, so it is handed over once; a second call gives undefined.
  async 'AppConfig.consumeCallNotificationAction'() {
    const choice = host.disk.get(CHOICE);
    host.disk.delete(CHOICE);
    return choice && JSON.parse(choice);
  },
  async 'AppConfig.saveToDownloads'(uri: string, name: string) {
    host.disk.set(`download ${name}`, contentOf(uri) ?? '');
  },
  // The first request creates the address, and later ones return the same until it is renewed or
  // unregistered.
  async 'ExpoPushTokenManager.getDevicePushTokenAsync'() {
    if (!host.disk.has(ADDRESS)) renewAddress();
    return host.disk.get(ADDRESS);
  },
  // Without a network this fails before the disk is touched, so the old address stays valid.
  async 'ExpoPushTokenManager.unregisterForNotificationsAsync'() {
    if (!host.hasNetwork()) throw new Error('SERVICE_NOT_AVAILABLE');
    host.disk.delete(ADDRESS);
  },
  // One key serves all messages, so a newer notification replaces the one before.
  async 'ExpoNotificationScheduler.scheduleNotificationAsync'(_id: string, content: Native) {
    host.disk.set(NOTICE, JSON.stringify(content));
  },
  'ExpoNotificationPresenter.getPresentedNotificationsAsync': async () => [],
  'ExpoNotificationsEmitter.getLastNotificationResponse': () => tapped(),
  'ExpoNotificationsEmitter.clearLastNotificationResponse': () => void host.disk.delete(TAPPED),
  'ExpoFontLoader.getLoadedFonts': () => [],
  'ExpoAudio.requestRecordingPermissionsAsync': granted,
  'ExponentImagePicker.requestCameraPermissionsAsync': granted,
  'ExponentImagePicker.launchImageLibraryAsync': async () => ({
    canceled: false,
    assets: [{ uri: PICTURE, type: 'image', mimeType: 'image/png', width: 100, height: 80 }],
  }),
  // Its photo is taken, but nobody has come back from it yet.
  'ExponentImagePicker.launchCameraAsync': () => {
    // The photo is written before the promise that never settles, so the file can be found in the
    // cache although the caller gets no result.
    host.disk.set(fileKey(PHOTO), '\xff\xd8');
    return new Promise(() => undefined);
  },
  'ExpoDocumentPicker.getDocumentAsync': async () => ({
    canceled: false,
    assets: [{ uri: DOCUMENT, name: 'notes.txt', mimeType: 'text/plain', size: 14 }],
  }),
  'FileSystem.cacheDirectory': CACHE,
  'FileSystem.documentDirectory': CACHE,
  'FileSystem.info': (address: string) => ({ exists: contentOf(address) !== undefined }),
  // The target is a file object, whose first constructor argument is the address to write to.
  async 'FileSystem.downloadFileAsync'(url: string, { given: [to] }: SharedObject) {
    const { body } = await fetched({ method: 'GET', url, headers: [] });
    host.disk.set(fileKey(to), body);
    return to;
  },
  async 'ExponentFileSystem.uploadTaskStartAsync'(...given: Native[]) {
    const [url, address, , { httpMethod: method, headers }] = given;
    // The app gives its headers as a record, while `host.http` takes them as pairs.
    const request = { method, url, headers: Object.entries<string>(headers) };
    const { status, body } = await fetched({ ...request, body: contentOf(address) });
    return { status, body: decode(body) };
  },
};

/** The same for objects, by "Class.member"; properties answer too. */
const OBJECTS: Record<string, (own: SharedObject, ...given: Native[]) => unknown> = {
  'FileSystemFile.uri': ({ given }) => given[0],
  'FileSystemFile.exists': ({ given }) => contentOf(given[0]) !== undefined,
  'FileSystemFile.size': ({ given }) => contentOf(given[0])?.length ?? null,
  'FileSystemFile.info': ({ given }) => {
    // The length of the stored text is the size in bytes. It is undefined for a file that doesn't
    // exist, but 0 for an empty one.
    const size = contentOf(given[0])?.length;
    return { exists: size !== undefined, uri: given[0], size, modificationTime: Date.now() };
  },
  'FileSystemFile.text': async ({ given }) => decode(contentOf(given[0]) ?? ''),
  'FileSystemFile.bytes': async ({ given }) => bytesOf(contentOf(given[0]) ?? ''),
  'FileSystemFile.base64': async ({ given }) => btoa(contentOf(given[0]) ?? ''),
  'FileSystemFile.write': ({ given }, content: string | Uint8Array) => {
    // Both kinds of content end as one character per byte: the text "é" is stored as two
    // characters, \xc3 and \xa9.
    const binary = typeof content === 'string' ? encode(content) : binaryOf(content);
    host.disk.set(fileKey(given[0]), binary);
  },
  'FileSystemFile.delete': ({ given }) => void host.disk.delete(fileKey(given[0])),
  'FileSystemFile.move': async (own, to: SharedObject) => {
    host.disk.set(fileKey(to.given[0]), contentOf(own.given[0]) ?? '');
    host.disk.delete(fileKey(own.given[0]));
    // The moved object takes over the target's arguments, so its `uri` and later reads follow the
    // file to the new address.
    own.given = to.given;
  },
  'FileSystemDirectory.uri': ({ given }) => given[0],
  'FileSystemDirectory.exists': () => true,
  'FileSystemDirectory.listAsRecords': ({ given }) =>
    [...host.disk.keys()]
      .filter((key) => key.startsWith(fileKey(`${given[0]}/`)))
      .map((key) => ({ isDirectory: false, uri: key.slice(fileKey('').length) })),
  // The request was constructed with its response object. Replacing that object's `given` by the
  // answer and the address is what fills the response: the `NativeResponse` members below read
  // `given[0]` and `given[1]`, and have nothing to read before this has finished.
  async 'NativeRequest.start'(own, url: string, init: Native, body: Uint8Array | null) {
    const { method, headers = [] } = init;
    // Only a null body is left out; an empty array is still sent, as an empty text.
    const binary = body ? binaryOf(body) : undefined;
    own.given[0].given = [await fetched({ method, url, headers, body: binary }), url];
  },
  'NativeResponse.status': ({ given }) => given[0].status,
  'NativeResponse._rawHeaders': ({ given }) => given[0].headers,
  'NativeResponse.url': ({ given }) => given[1],
  'NativeResponse.text': async ({ given }) => decode(given[0].body),
  'NativeResponse.arrayBuffer': async ({ given }) => bytesOf(given[0].body).buffer,
  'NativeResponse.startStreaming': async ({ given }) => bytesOf(given[0].body),
};

/**
 * Makes a class whose members look up their answer by "Class.member" at the time of use. A member
 * that the sources name but `OBJECTS` lacks gives undefined instead of an error.
 */
function objectClass(name: string, { functions, properties }: NativeParts) {
  const made = class extends SharedObject {};
  for (const property of properties) {
    const get = function (this: SharedObject) {
      return OBJECTS[`${name}.${property}`]?.(this);
    };
    // The empty setter lets the app assign to the property without effect; with a getter alone,
    // strict code would throw.
    Object.defineProperty(made.prototype, property, { get, set() {}, configurable: true });
  }
  for (const method of functions) {
    const run = function (this: SharedObject, ...given: unknown[]) {
      return OBJECTS[`${name}.${method}`]?.(this, ...given);
    };
    Object.defineProperty(made.prototype, method, { value: run, writable: true });
  }
  return made;
}

/** Each module has what its sources name and nothing else. */
const modules: Record<string, Native> = {};
// An answer in `MODULES` reaches the app only if the Kotlin sources name its function or property,
// so one for a removed function simply drops out.
for (const { name, functions, properties, classes } of host.expoModules) {
  const module: Native = (modules[name] = new EventEmitter());
  for (const property of properties) module[property] = MODULES[`${name}.${property}`];
  for (const method of functions) {
    const answer = MODULES[`${name}.${method}`];
    // Callers of an `Async` function may chain on its result, so even its silence must be a
    // promise.
    const silence = method.endsWith('Async') ? async () => undefined : () => undefined;
    module[method] = answer ?? silence;
  }
  for (const [one, members] of Object.entries(classes)) module[one] = objectClass(one, members);
  module.ViewPrototypes = {};
}
// The manifest is set by hand, whether or not the loop found it among the properties. Both this
// line and the next throw if the module itself wasn't found in the sources.
Object.assign(modules.ExponentConstants, { manifest: MODULES['ExponentConstants.manifest'] });
Object.assign(modules.AppConfig, JSON.parse(host.manifest).extra.appConfig);

export function renewAddress(): void {
  const devicePushToken = `address ${Math.random()}`;
  // Stored before the event, so that a listener that asks for the address at once gets the new
  // one.
  host.disk.set(ADDRESS, devicePushToken);
  modules.ExpoPushTokenManager.emit('onDevicePushToken', { devicePushToken });
}

export const isMessageNotified = () => host.disk.has(NOTICE);
export function tapMessage(): void {
  // Written before either event, so that an app started by the tap finds it through
  // `getLastNotificationResponse`.
  host.disk.set(TAPPED, host.disk.get(NOTICE) ?? '');
  // An app that was closed hears nothing. Any other may be in front before it hears of the tap.
  host.later(() => emit('appStateDidChange', { app_state: 'active' }), 0);
  // `tapped()` is read when the timer fires: if the app has cleared the response within those 100
  // ms, the event carries undefined.
  host.later(() => emit('onDidReceiveNotificationResponse', tapped()), 100);
}

export const isCallNotified = () => host.disk.has(CALL);
export function chooseOnCall(action: 'open' | 'accept' | 'decline'): void {
  // Without a stored call this parses "null", which leads to the error below instead of a failure
  // in the parser.
  const call = JSON.parse(host.disk.get(CALL) ?? 'null');
  if (!call) throw new Error('No call rings.');
  // The call leaves the disk and the choice enters it, so `isCallNotified` turns false and the
  // same call can't be answered twice.
  host.disk.delete(CALL);
  host.disk.set(CHOICE, JSON.stringify({ ...call, action }));
  // An app that was closed hears nothing.
  host.later(() => {
    // The event carries no data; the app fetches the choice with `consumeCallNotificationAction`.
    // Declining leaves the app where it is, while the other choices bring it to the front.
    modules.AppConfig.emit('callNotificationAction');
    if (action !== 'decline') emit('appStateDidChange', { app_state: 'active' });
  }, 0);
}

app.expo = {
  ...{ EventEmitter, SharedObject, SharedRef: SharedObject, NativeModule: EventEmitter, modules },
  uuidv4: () => `${Math.random()}`,
  getViewConfig(name: string, view?: string) {
    const { views = {} } = host.expoModules.find((module) => module.name === name) ?? {};
    // Without a view name, or with an unknown one, the module's first view is taken; a module
    // without views gets an empty configuration.
    const { props = [], events = [] } = views[view ?? ''] ?? Object.values(views)[0] ?? {};
    // `onLoad` becomes the native event `topOnLoad`, which is registered under the name `onLoad`.
    const event = (one: string) => `top${one.charAt(0).toUpperCase()}${one.slice(1)}`;
    return {
      validAttributes: Object.fromEntries(props.map((prop) => [prop, true])),
      directEventTypes: Object.fromEntries(
        events.map((one) => [event(one), { registrationName: one }]),
      ),
    };
  },
};
