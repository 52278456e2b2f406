import { createStore } from '@/foundation/flow/store';
import { readAs } from '@/foundation/schemas/schemas';
import { serviceAddress } from '@/platform/config/serviceAddress';
import { onForeground } from '@/platform/device/appState';
import { onNetworkChange } from '@/platform/device/network';
import type { VideoTrack } from '@/platform/rooms/rooms.types';
import { RECONNECT_GRACE_MS } from './absence';
import { deviceStatus, MirrorType, type DeviceError } from './codes';
import { createConnection } from './connection';
import type { LiveRooms, NativeLiveApiResponse } from './liveRooms.types';
import { createDeviceChoices } from './deviceChoices';
import { createLiveEventHub } from './liveEventHub';
import {
  barrageStore,
  coGuestStore,
  deviceStore,
  forgetRoomsBut,
  isLiveStoreName,
  liveListStore,
  liveStates,
  loginStore,
} from './liveStates';
import { withTips } from './localTips';
import { createMediaRooms, type Admission } from './mediaRooms';
import { outOfRange } from './notSupported';
import { createLocalDevices } from './localDevices';
import { createLocalEffects } from './localEffects';
import { barrage, type Barrage } from './records';
import { createSpeakerMonitor } from './speakerMonitor';

type Params = Record<string, unknown>;
type Operation = (params: Params) => Promise<NativeLiveApiResponse | void>;

/** A message from the service about a changed state. */
interface StateNews {
  store: string;
  roomID: string | null;
  state: Params;
}
type ServerPush =
  | StateNews
  | { store: string; roomID: string | null; event: string; payload: Params }
  | { roomID: string; lines: unknown[] }
  | { media: Admission[] };

/** The rest of a chat has scrolled away long ago. */
const MOST_LINES = 200;
const DEVICE_ERRORS: Readonly<Record<string, DeviceError>> = {
  NotFoundError: 'NO_DEVICE_DETECTED',
  NotAllowedError: 'NO_SYSTEM_PERMISSION',
  OverconstrainedError: 'NOT_SUPPORT_CAPTURE',
  NotReadableError: 'OCCUPIED_ERROR',
};
/** The service has three reasons of its own why a live is over. */
const LOST = 4;

let isLineLost = false;
let absence: ReturnType<typeof setTimeout> | undefined;

const done: NativeLiveApiResponse = { code: 0, message: '' };

const devices = createLocalDevices();
const media = createMediaRooms(devices, () => void line.call('admit', {}).catch(() => undefined));
const events = createLiveEventHub();
const present = liveListStore.of(null);
const device = deviceStore.of(null);
const effects = createLocalEffects(devices);
const choices = createDeviceChoices(devices, media);
const speaking = createSpeakerMonitor(media);
const line = createConnection({
  address: () => `${serviceAddress().api.replace(/^http/, 'ws')}/live-rooms`,
  onPush: (news) => hear(news as ServerPush),
  isInRoom,
  onSignedIn(data) {
    clearTimeout(absence);
    reportReconnecting(false);
    const { user, isInRoom: isStillThere } = data as { user: Params; isInRoom: boolean };
    loginStore.receive(null, { loginUserInfo: user, loginStatus: 'LOGINED' });
    if (!isStillThere) loseRoom();
  },
  onLost() {
    absence = setTimeout(loseRoom, RECONNECT_GRACE_MS);
    reportReconnecting(true);
  },
  onBeat: (delay) => void reportNetworkQuality(delay),
});
onForeground(line.wake);
onNetworkChange(line.checkConnection);

function isInRoom(): boolean {
  return present.get().currentLive !== null;
}

/** A room needs two connections: one for its chat and state, one for pictures and sound. */
function reportReconnecting(isLost = isLineLost) {
  isLineLost = isLost;
  deviceStore.change(null, { isReturning: isLost || media.isReturning.get() });
}
media.isReturning.subscribe(() => reportReconnecting());

async function reportNetworkQuality(delay: number): Promise<void> {
  const losses = await media.losses().catch(() => ({ downLoss: 0, upLoss: 0 }));
  deviceStore.change(null, { networkInfo: { delay, ...losses } });
}

/** We were away for too long: the room has gone on without us, or has ended. */
function loseRoom() {
  if (!isInRoom()) return;
  const key = { store: 'LiveListStore', name: 'onLiveEnded', roomID: null };
  events.notifyListeners(key, { reason: LOST });
  leaveRoom();
}

function leaveRoom() {
  media.follow([]);
  liveListStore.change(null, { currentLive: null });
}

let place: string | undefined;
present.subscribe(() => {
  const liveID = present.get().currentLive?.liveID;
  // Whoever comes again has no seat there any more, and must not open their devices.
  if (place && place !== liveID) coGuestStore.change(place, { connected: [] });
  place = liveID;
});

const linesOf = (roomID: string) => barrageStore.of(roomID).get().messageList;
const setLines = (roomID: string, lines: readonly Barrage[]) =>
  barrageStore.change(roomID, { messageList: lines.slice(-MOST_LINES) });

/** Lines that only this device has, with the beginning of the live in which they came. */
const tips = new WeakMap<Barrage, number | undefined>();
const beginning = () => present.get().currentLive?.createTime;
function addTip(roomID: string, tip: Barrage) {
  tips.set(tip, beginning());
  setLines(roomID, [...linesOf(roomID), tip]);
}
const isTip = (line: Barrage) => tips.has(line) && tips.get(line) === beginning();

function hear(news: ServerPush) {
  if ('media' in news) {
    media.follow(news.media);
    reportDevices();
  } else if ('lines' in news) {
    const { messageList: lines = [] } = barrageStore.read({ messageList: news.lines });
    const known = linesOf(news.roomID);
    // Whoever comes at the moment of a line has it already, with the rest of the chat.
    const isNew = ({ messageID }: Barrage) => known.every((line) => line.messageID !== messageID);
    setLines(news.roomID, [...known, ...lines.filter(isNew)]);
  } else if ('event' in news) {
    const { store, roomID, event, payload } = news;
    // The user is off the air already, and must stay off after a reconnect.
    if (event === 'onLocalCameraClosedByAdmin') void devices.closeCamera();
    if (event === 'onLocalMicrophoneClosedByAdmin') void devices.closeMicrophone();
    events.notifyListeners({ store, name: event, roomID }, payload);
  } else receiveState(news);
}

function receiveState({ store, roomID, state }: StateNews) {
  if (store === 'BarrageStore' && roomID !== null) {
    const { messageList: lines, ...part } = barrageStore.read(state);
    barrageStore.change(roomID, part);
    // A chat that is told anew, after a lost line, lacks the tips.
    if (lines) setLines(roomID, withTips(lines, linesOf(roomID), isTip));
  } else if (isLiveStoreName(store)) liveStates[store].receive(roomID, state);
  const { currentLive } = present.get();
  if (store === 'LiveListStore' && currentLive) forgetRoomsBut(currentLive.liveID);
}

/** Runs an operation on a device, and stores why it failed. */
const using =
  (error: 'cameraLastError' | 'microphoneLastError', act: (params: Params) => Promise<void>) =>
  async (params: Params) => {
    try {
      await act(params);
      deviceStore.change(null, { [error]: 'NO_ERROR' });
    } catch (reason) {
      const name = reason instanceof Error ? reason.name : '';
      deviceStore.change(null, { [error]: DEVICE_ERRORS[name] ?? 'UNKNOWN_ERROR' });
      throw reason;
    }
  };

/** Operations that this device handles, wholly or before the service is asked. */
const operations: Record<string, Operation> = {
  ...effects,
  ...choices,
  login: line.login,
  async logout() {
    clearTimeout(absence);
    leaveRoom();
    line.close();
    reportReconnecting(false);
    loginStore.change(null, { loginUserInfo: null, loginStatus: 'UNLOGIN' });
    // The next account must not see this one's rooms.
    liveListStore.change(null, { liveList: [], liveListCursor: '' });
    forgetRoomsBut(null);
  },
  setLanguage(params) {
    line.speak(params.language === 'en' ? 'en' : 'zh');
    return line.call('setLanguage', params);
  },
  /** Pages add up until the first one is loaded again. */
  async fetchLiveList(params) {
    const answer = await line.call('fetchLiveList', params);
    const { liveList, ...page } = liveListStore.read(answer.data);
    if (answer.code !== 0 || !liveList) return answer;
    const known = params.cursor ? present.get().liveList : [];
    liveListStore.change(null, { ...page, liveList: [...known, ...liveList] });
    return answer;
  },
  async appendLocalTip({ liveID, message }) {
    const tip = readAs(barrage, message);
    if (!tip) return outOfRange;
    addTip(String(liveID), tip);
  },
  /** The user leaves at once; without a connection the service notices by itself. */
  async leaveLive(params) {
    leaveRoom();
    await line.call('leaveLive', params).catch(() => undefined);
  },

  openLocalCamera: using('cameraLastError', ({ isFront }) =>
    devices.openCamera(typeof isFront === 'boolean' ? isFront : undefined),
  ),
  switchCamera: using('cameraLastError', ({ isFront }) => devices.turnCamera(isFront === true)),
  closeLocalCamera: using('cameraLastError', devices.closeCamera),
  openLocalMicrophone: using('microphoneLastError', devices.openMicrophone),
  closeLocalMicrophone: using('microphoneLastError', devices.closeMicrophone),
  unmuteMicrophone: using('microphoneLastError', devices.openMicrophone),
  muteMicrophone: using('microphoneLastError', devices.closeMicrophone),
  switchMirror: async ({ mirrorType }) =>
    deviceStore.change(null, { localMirrorType: Number(mirrorType) }),
};

/** The others see on our seat whether there is something to see and hear. */
function reportDevices() {
  const { isCameraOn, isMicrophoneOn } = devices.now.get();
  if (!isInRoom()) return;
  const isScreenOn = device.get().screenStatus === 'ON';
  line.call('reportDevices', { isCameraOn, isMicrophoneOn, isScreenOn }).catch(() => undefined);
}

devices.now.subscribe(() => {
  const { isCameraOn, isMicrophoneOn, isFront } = devices.now.get();
  deviceStore.change(null, {
    cameraStatus: deviceStatus(isCameraOn),
    microphoneStatus: deviceStatus(isMicrophoneOn),
    isFrontCamera: isFront,
  });
  reportDevices();
});

export interface ShownPicture {
  picture: VideoTrack;
  isMirrored: boolean;
}

/** The pictures of everybody on camera, by user id; the user's own also before there is a room. */
export const liveRoomPictures = createStore<ReadonlyMap<string, ShownPicture>>(new Map());

function showPictures() {
  const others = [...media.pictures.get()].map(
    ([user, picture]) => [user, { picture, isMirrored: false }] as const,
  );
  const { picture, isFront } = devices.now.get();
  const { loginUserInfo: me } = loginStore.of(null).get();
  const { localMirrorType, screenStatus } = device.get();
  const isMirrored = isFront && screenStatus !== 'ON' && localMirrorType !== MirrorType.DISABLE;
  const shown = new Map<string, ShownPicture>(others);
  if (picture && me) shown.set(me.userID, { picture, isMirrored });
  liveRoomPictures.set(shown);
}
media.pictures.subscribe(showPictures);
devices.now.subscribe(showPictures);
function onDeviceChange(name: 'localMirrorType' | 'screenStatus', hear: () => void) {
  let before = device.get()[name];
  device.subscribe(() => {
    const now = device.get()[name];
    if (now === before) return;
    before = now;
    hear();
  });
}
onDeviceChange('localMirrorType', showPictures);
onDeviceChange('screenStatus', showPictures);
onDeviceChange('screenStatus', reportDevices);

export const liveRooms: LiveRooms = {
  async callAPI({ api, params }, signal) {
    const own = Object.hasOwn(operations, api) ? operations[api] : undefined;
    return own ? ((await own(params)) ?? done) : line.call(api, params, signal);
  },
  addListener: events.addListener,
  followSpeakers: speaking.follow,
};
