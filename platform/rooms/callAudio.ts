import { AndroidAudioTypePresets, AudioSession } from '@livekit/react-native';
import { PermissionsAndroid, Platform } from 'react-native';
import InCallManager from 'react-native-incall-manager';
import type { CallAudio } from './callAudio.types';
import { holdAudioRoute, isAudioRouteHeld } from './audioRoute';

const OUTPUTS = {
  video: ['bluetooth', 'headset', 'speaker', 'earpiece'],
  voice: ['earpiece', 'bluetooth', 'headset', 'speaker'],
} as const;
/** From here on the system wants to be asked before an app may use a wireless headset. */
const ANDROID_12 = 31;
const VIBRATION = [0, 1000, 800, 1000];
const RINGS_S = 30;

/** A phone without one of these still makes the call. */
async function tried(what: string, work: () => unknown): Promise<void> {
  try {
    await work();
  } catch (error) {
    console.warn(`[LiveKitCall] ${what} failed`, error);
  }
}

/** Both modules that route the sound must choose the same, each by its own name for it. */
const ROUTES = { bluetooth: 'BLUETOOTH', headset: 'WIRED_HEADSET' } as const;

/** The connected headset, which is preferred to the earpiece. */
async function findHeadset(): Promise<keyof typeof ROUTES | undefined> {
  const connected = await AudioSession.getAudioOutputs();
  return (['bluetooth', 'headset'] as const).find((output) => connected.includes(output));
}

export const callAudio: CallAudio = {
  async begin({ isVideo, isCalling }) {
    await tried('end of a recording at the ear', holdAudioRoute);
    if (Number(Platform.Version) >= ANDROID_12) {
      const headsets = PermissionsAndroid.PERMISSIONS.BLUETOOTH_CONNECT;
      await tried('question for headsets', () => PermissionsAndroid.request(headsets));
    }
    await tried('configureCallAudio', async () => {
      await AudioSession.configureAudio({
        android: {
          preferredOutputList: [...OUTPUTS[isVideo ? 'video' : 'voice']],
          audioTypeOptions: AndroidAudioTypePresets.communication,
        },
        ios: { defaultOutput: isVideo ? 'speaker' : 'earpiece' },
      });
      await AudioSession.startAudioSession();
    });
    const ringback = isCalling ? '_DEFAULT_' : undefined;
    await tried('in-call audio', () =>
      InCallManager.start({ media: isVideo ? 'video' : 'audio', auto: false, ringback }),
    );
    await tried('keep screen on', () => InCallManager.setKeepScreenOn(true));
    if (!isVideo) await tried('proximity sensor', () => InCallManager.startProximitySensor());
  },
  hasSpeakerChoice: true,
  async setCallSpeaker(isOn) {
    const headset = isOn ? undefined : await findHeadset().catch(() => undefined);
    const output = isOn ? 'speaker' : (headset ?? 'earpiece');
    await tried('audio output', () => AudioSession.selectAudioOutput(output));
    await tried('speakerphone', () => InCallManager.setSpeakerphoneOn(isOn));
    await tried('forced speakerphone', () => InCallManager.setForceSpeakerphoneOn(isOn));
    if (headset) await tried('headset', () => InCallManager.chooseAudioRoute(ROUTES[headset]));
  },
  async playAloud() {
    const isAloud = (await findHeadset().catch(() => undefined)) === undefined;
    // The other module needs no call: its choice would stay when headphones are connected later.
    await tried('speakerphone', () => InCallManager.setSpeakerphoneOn(isAloud));
    return isAloud;
  },
  playRingtone: () =>
    void tried('ringtone', () =>
      InCallManager.startRingtone('_DEFAULT_', VIBRATION, 'playback', RINGS_S),
    ),
  stopTones() {
    void tried('end of ringback', () => InCallManager.stopRingback());
    void tried('end of ringtone', () => InCallManager.stopRingtone());
  },
  endAtEar: () => void tried('proximity sensor', () => InCallManager.stopProximitySensor()),
  keepAwake: () => void tried('keep screen on', () => InCallManager.setKeepScreenOn(true)),
  end() {
    isAudioRouteHeld.set(false);
    void tried('keep screen on', () => InCallManager.setKeepScreenOn(false));
    void tried('proximity sensor', () => InCallManager.stopProximitySensor());
    void tried('in-call audio', () => InCallManager.stop());
    void tried('audio session', () => AudioSession.stopAudioSession());
  },
};
