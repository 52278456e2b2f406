import type { BrowserContext } from 'playwright-core';
import { afterAll, vi } from 'vitest';
import { setClockAhead } from '@/local/control/clock';
import { button, call, openChat, sees, shot, signIn } from './steps';
import { journey } from './world';

// As in builds whose channel is neither "test" nor "dev".
vi.stubEnv('LIVEKIT_CALL_ENABLED', '0');
afterAll(() => void vi.unstubAllEnvs());

/** The phone has a build of the other kind. */
const withoutCallKit = (context: BrowserContext) =>
  context.addInitScript(() => {
    let record = {};
    Object.defineProperty(window, '__VORNA_APP_CONFIG__', {
      get: () => record,
      set: (given: object) => (record = { ...given, LIVEKIT_CALL_ENABLED: '1' }),
    });
  });

journey('builds with and without the call kit ring each other', async ({ world }) => {
  const [maya, leo] = await Promise.all([
    world.phone('maya', { before: ({ clock }) => clock.install() }),
    world.phone('leo', { before: withoutCallKit }),
  ]);
  await Promise.all([signIn(maya, 'Maya'), signIn(leo, 'Leo')]);
  await Promise.all([openChat(maya, 'Leo Tanaka'), openChat(leo, 'Maya Lindqvist')]);

  for (const [from, to] of [
    [maya, leo],
    [leo, maya],
  ] as const) {
    await call(from, 'Voice call');
    await button(to, 'Accept').click();
    await Promise.all([sees(from, /Voice call · 00:/), sees(to, /Voice call · 00:/)]);
    await button(from, 'Back to the app').click();
    await shot(from, 'banner');
    await button(from, 'End').click();
    await button(to, 'OK').click();
  }

  await call(maya, 'Voice call');
  await sees(leo, 'Invites you to a voice call');
  setClockAhead(31_000);
  await sees(maya, 'No answer');
  await button(maya, 'OK').click();
  await button(leo, 'OK').click();

  // The phone gives up where a service lets calls ring for longer.
  await maya.route('**/api/call/start', (route) => {
    const asked = { ...route.request().postDataJSON(), timeout: undefined };
    return route.continue({ postData: JSON.stringify(asked) });
  });
  await call(maya, 'Voice call');
  await sees(leo, 'Invites you to a voice call');
  await maya.clock.fastForward(33_000);
  await sees(maya, 'No answer');
  await button(maya, 'OK').click();
  await button(leo, 'OK').click();

  await maya.route('**/api/call/start', (route) => route.fulfill({ status: 500 }));
  await call(maya, 'Voice call');
  await sees(maya, /Call failed, please try again\s+Possible reasons/);
  await shot(maya, 'failed');
});
