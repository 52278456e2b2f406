import { createStore } from '@/foundation/flow/store';
import { serviceAddress } from '@/platform/config/serviceAddress';
import { onForeground } from '@/platform/device/appState';
import { onNetworkChange } from '@/platform/device/network';
import type { VideoTrack } from '@/platform/rooms/rooms.types';
import { RECONNECT_GRACE_MS } from './absence';
import { createConnection } from './connection';
import type { LiveRooms, NativeLiveApiResponse } from './liveRooms.types';
import { createDeviceChoices } from './deviceChoices';
import { withTips } from './localTips';
import { createMediaRooms, type Admission } from './mediaRooms';
import { createLocalDevices } from './localDevices';
import { createLocalEffects } from './localEffects';
import { createSpeakerMonitor } from './speaking';
import { createStates } from './states';

type Params = Record<string, unknown>;
type Operation = (params: Params) => Promise<NativeLiveApiResponse | void>;

/** What the service tells by itself. */
type ServerPush =
  | { store: string; roomID: string | null; state: Params }
  | { store: string; roomID: string | null; event: string; payload: Params }
  | { roomID: string; lines: unknown[] }
  | { media: Admission[] };

/** The rest of a chat has scrolled away long ago. */
const MOST_LINES = 200;
const CAMERA_ERRORS: Record<string, number> = {
  NotFoundError: 1,
  NotAllowedError: 2,
  OverconstrainedError: 3,
  NotReadableError: 4,
};
const UNKNOWN_ERROR = 5;
/** The service has three reasons of its own why a live is over. */
const LOST = 4;

let isLineLost = false;
let absence: ReturnType<typeof setTimeout> | undefined;

const done: NativeLiveApiResponse = { code: 0, message: '' };

const devices = createLocalDevices();
const media = createMediaRooms(devices, () => void line.call('admit', {}).catch(() => undefined));
const states = createStates();
const effects = createLocalEffects(devices, states);
const choices = createDeviceChoices(devices, media, states);
const speaking = createSpeakerMonitor(media, states);
const line = createConnection({
  address: () => `${serviceAddress().api.replace(/^http/, 'ws')}/live-rooms`,
  hear: (news) => hear(news as ServerPush),
  isInRoom,
  onSignedIn(data) {
    clearTimeout(absence);
    reportReconnecting(false);
    const { user, isInRoom: isStillThere } = data as { user: Params; isInRoom: boolean };
    states.set('LoginStore', null, { loginUserInfo: user, loginStatus: 'LOGINED' });
    if (!isStillThere) loseRoom();
  },
  onLost() {
    absence = setTimeout(loseRoom, RECONNECT_GRACE_MS);
    reportReconnecting(true);
  },
  onBeat: (delay) => void reportNetworkQuality(delay),
});
onForeground(line.wake);
onNetworkChange(line.doubt);

function isInRoom(): boolean {
  return Boolean(states.get('LiveListStore', null).currentLive);
}

/** A room needs both lines: one for its words, one for its pictures and sound. */
function reportReconnecting(isLost = isLineLost) {
  isLineLost = isLost;
  states.set('DeviceStore', null, { isReturning: isLost || media.isReturning.get() });
}
media.isReturning.subscribe(() => reportReconnecting());

async function reportNetworkQuality(delay: number): Promise<void> {
  const losses = await media.losses().catch(() => ({ downLoss: 0, upLoss: 0 }));
  states.set('DeviceStore', null, { networkInfo: { delay, ...losses } });
}

/** We were away for too long: the room has gone on without us, or has ended. */
function loseRoom() {
  if (!isInRoom()) return;
  const key = { store: 'LiveListStore', name: 'onLiveEnded', roomID: null };
  states.fire(key, { reason: LOST });
  leaveRoom();
}

function leaveRoom() {
  media.follow([]);
  states.set('LiveListStore', null, { currentLive: null });
}

const linesOf = (roomID: string | null): unknown[] => {
  const { messageList } = states.get('BarrageStore', roomID);
  return Array.isArray(messageList) ? messageList : [];
};
const addLines = (roomID: string | null, lines: unknown[]) =>
  states.set('BarrageStore', roomID, {
    messageList: [...linesOf(roomID), ...lines].slice(-MOST_LINES),
  });

/** Lines that only this device has, with the beginning of the live in which they came. */
const tips = new WeakMap<object, unknown>();
function beginning(): unknown {
  const { currentLive: live } = states.get('LiveListStore', null);
  return live instanceof Object && 'createTime' in live ? live.createTime : undefined;
}
function addTip(roomID: string, tip: object) {
  tips.set(tip, beginning());
  addLines(roomID, [tip]);
}
/** A chat that is told anew, after a lost line, lacks them. */
function toldLines(roomID: string | null, lines: readonly unknown[]): unknown[] {
  const isTip = (line: unknown) =>
    line instanceof Object && tips.has(line) && tips.get(line) === beginning();
  return withTips(lines, linesOf(roomID), isTip).slice(-MOST_LINES);
}

function hear(news: ServerPush) {
  if ('media' in news) {
    media.follow(news.media);
    reportDevices();
  } else if ('lines' in news) addLines(news.roomID, news.lines);
  else if ('event' in news) {
    const { store, roomID, event, payload } = news;
    // They are off the air already, and stay off after a lost line.
    if (event === 'onLocalCameraClosedByAdmin') void devices.closeCamera();
    if (event === 'onLocalMicrophoneClosedByAdmin') void devices.closeMicrophone();
    states.fire({ store, name: event, roomID }, payload);
  } else {
    const { store, roomID, state } = news;
    const live = state.currentLive;
    if (live instanceof Object && 'liveID' in live) states.forgetRoomsBut(String(live.liveID));
    const { messageList: lines } = state;
    const isChat = store === 'BarrageStore' && Array.isArray(lines);
    states.set(store, roomID, isChat ? { ...state, messageList: toldLines(roomID, lines) } : state);
  }
}

/** Tells what a device does and why it does nothing. */
const device =
  (error: 'cameraLastError' | 'microphoneLastError', act: (params: Params) => Promise<void>) =>
  async (params: Params) => {
    try {
      await act(params);
      states.set('DeviceStore', null, { [error]: 0 });
    } catch (reason) {
      const name = reason instanceof Error ? reason.name : '';
      states.set('DeviceStore', null, { [error]: CAMERA_ERRORS[name] ?? UNKNOWN_ERROR });
      throw reason;
    }
  };

/** What this device does by itself, wholly or before the service is asked. */
const operations: Record<string, Operation> = {
  ...effects,
  ...choices,
  login: line.login,
  async logout() {
    clearTimeout(absence);
    leaveRoom();
    line.close();
    reportReconnecting(false);
    states.set('LoginStore', null, { loginUserInfo: null, loginStatus: 'UNLOGIN' });
  },
  setLanguage(params) {
    line.speak(params.language === 'en' ? 'en' : 'zh');
    return line.call('setLanguage', params);
  },
  /** Pages add up until somebody begins again at the first. */
  async fetchLiveList(params) {
    const answer = await line.call('fetchLiveList', params);
    const { data } = answer;
    if (answer.code !== 0 || !(data instanceof Object) || !('liveList' in data)) return answer;
    const known = params.cursor ? states.get('LiveListStore', null).liveList : [];
    const all = [known, data.liveList].flatMap((page) => (Array.isArray(page) ? page : []));
    states.set('LiveListStore', null, { ...data, liveList: all });
    return answer;
  },
  appendLocalTip: async ({ liveID, message }) => addTip(String(liveID), Object(message)),
  /** Whoever leaves is gone at once; without a line the service notices by itself. */
  async leaveLive(params) {
    leaveRoom();
    await line.call('leaveLive', params).catch(() => undefined);
  },

  openLocalCamera: device('cameraLastError', ({ isFront }) =>
    devices.openCamera(typeof isFront === 'boolean' ? isFront : undefined),
  ),
  switchCamera: device('cameraLastError', ({ isFront }) => devices.turnCamera(isFront === true)),
  closeLocalCamera: device('cameraLastError', devices.closeCamera),
  openLocalMicrophone: device('microphoneLastError', devices.openMicrophone),
  closeLocalMicrophone: device('microphoneLastError', devices.closeMicrophone),
  unmuteMicrophone: device('microphoneLastError', devices.openMicrophone),
  muteMicrophone: device('microphoneLastError', devices.closeMicrophone),
  switchMirror: async ({ mirrorType }) =>
    states.set('DeviceStore', null, { localMirrorType: mirrorType }),
};

/** The others see on our seat whether there is something to see and hear. */
function reportDevices() {
  const { isCameraOn, isMicrophoneOn } = devices.now.get();
  if (!isInRoom()) return;
  const isScreenOn = states.get('DeviceStore', null).screenStatus === 1;
  line.call('reportDevices', { isCameraOn, isMicrophoneOn, isScreenOn }).catch(() => undefined);
}

const code = (isOn: boolean) => (isOn ? 1 : 0);
devices.now.subscribe(() => {
  const { isCameraOn, isMicrophoneOn, isFront } = devices.now.get();
  states.set('DeviceStore', null, {
    cameraStatus: code(isCameraOn),
    microphoneStatus: code(isMicrophoneOn),
    isFrontCamera: isFront,
  });
  reportDevices();
});

export interface ShownPicture {
  picture: VideoTrack;
  isMirrored: boolean;
}

/** Who can be seen just now, by their user id; oneself also before there is a room. */
export const liveRoomPictures = createStore<ReadonlyMap<string, ShownPicture>>(new Map());

const DISABLED = 2;
function showPictures() {
  const others = [...media.pictures.get()].map(
    ([user, picture]) => [user, { picture, isMirrored: false }] as const,
  );
  const { picture, isFront } = devices.now.get();
  const { loginUserInfo: me } = states.get('LoginStore', null);
  const { localMirrorType, screenStatus } = states.get('DeviceStore', null);
  const isMirrored = isFront && screenStatus !== 1 && localMirrorType !== DISABLED;
  const shown = new Map<string, ShownPicture>(others);
  if (picture && me instanceof Object && 'userID' in me) {
    shown.set(String(me.userID), { picture, isMirrored });
  }
  liveRoomPictures.set(shown);
}
media.pictures.subscribe(showPictures);
devices.now.subscribe(showPictures);
for (const name of ['localMirrorType', 'screenStatus']) {
  states.addListener({ store: 'DeviceStore', name, roomID: null }, showPictures);
}
states.addListener({ store: 'DeviceStore', name: 'screenStatus', roomID: null }, reportDevices);

export const liveRooms: LiveRooms = {
  async callAPI({ api, params }, signal) {
    const own = Object.hasOwn(operations, api) ? operations[api] : undefined;
    return own ? ((await own(params)) ?? done) : line.call(api, params, signal);
  },
  addListener(key, hear) {
    const stop = states.addListener(key, hear);
    if (key.name !== 'speakingUsers') return stop;
    const rest = speaking.follow();
    return () => {
      rest();
      stop();
    };
  },
};
