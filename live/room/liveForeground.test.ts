import { expect, it, vi } from 'vitest';
import { closeLiveKitCallOverlay, openLiveKitCallOverlay } from '@/calls/callOverlay';
import { language } from '@/foundation/i18n/language';
import { nativeMethod } from '@/platform/config/nativeMethods';
import {
  startLiveMediaForeground,
  stopLiveMediaForeground,
} from '@/platform/notifications/mediaService';
import { callAudio } from '@/platform/rooms/callAudio';
import { holdLiveForeground } from './liveForeground';

vi.mock('@/platform/config/nativeMethods', () => ({ nativeMethod: vi.fn() }));
vi.mock('@/platform/notifications/permission', () => ({ askPermission: async () => 'granted' }));

it('a live goes on in the background, loudly after a call, and says so in the app’s language', async () => {
  /** The calls to the phone's own side, in order. */
  const told: string[] = [];
  const tell = (what: string) => async () => void told.push(what);
  vi.mocked(nativeMethod).mockImplementation((name) =>
    name === 'startLiveMediaService'
      ? async (_title: string, message: string) => void told.push(message)
      : (tell(name) as never),
  );
  vi.spyOn(callAudio, 'begin').mockImplementation(tell('sound'));
  vi.spyOn(callAudio, 'end').mockImplementation(() => void told.push('silence'));
  const next = async () => {
    // The queued work isn't returned to the caller, so the test gives it 20 ms to finish.
    await new Promise((resolve) => setTimeout(resolve, 20));
    return told.splice(0);
  };

  const live = holdLiveForeground('viewer');
  expect(await next()).toEqual(['sound', 'Live now']);
  openLiveKitCallOverlay({ mode: 'outgoing', peerImUserId: 'leo', mediaType: 'audio' });
  await startLiveMediaForeground('call', { title: '', message: 'Calling', mode: 'publisher' });
  expect(await next()).toEqual(['Calling']);
  await stopLiveMediaForeground('call');
  closeLiveKitCallOverlay();
  // The language hasn't changed, so renewNotice does nothing here; the live's text returns as the
  // call's notice stops, and the sound once the overlay closes.
  expect(await next()).toEqual(['Live now', 'sound']);
  language.set('zh');
  expect(await next()).toEqual(['直播进行中']);
  live.release();
  expect(await next()).toEqual(['silence', 'stopLiveMediaService']);
});
