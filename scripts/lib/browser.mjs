import { accessSync, constants } from 'node:fs';
import { delimiter, join } from 'node:path';
import { CommandError, run, step } from './run.mjs';

/** Chromium without the windows around its pages, which cost a journey as much as the app does. */
const SHELL = 'chromium-headless-shell';
const NAMES = [SHELL, 'chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];
const ELSEWHERE = [
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
];

function findBrowser() {
  const folders = (process.env.PATH ?? '').split(delimiter);
  const places = [
    process.env.VORNA_CHROMIUM,
    ...NAMES.flatMap((name) => folders.map((folder) => join(folder, name))),
    ...ELSEWHERE,
  ];
  return places.find((path) => {
    if (!path) return false;
    try {
      accessSync(path, constants.X_OK);
      return true;
    } catch {
      return false;
    }
  });
}

async function installBrowser() {
  const install = (...packages) =>
    run('apt-get', ['install', '-y', '-qq', ...packages], {
      env: { DEBIAN_FRONTEND: 'noninteractive' },
    });
  await run('apt-get', ['update', '-qq']);
  await install('fonts-noto-cjk', 'fonts-noto-color-emoji');
  // Not every system has the smaller browser.
  await install(SHELL).catch(() => install('chromium'));
}

/** A Chromium for journeys, measurements and pictures, installed where the system's package manager can and may. */
export async function requireBrowser() {
  const found = findBrowser();
  const isWanted = process.env.VORNA_CHROMIUM || found?.endsWith(SHELL) || !process.env.CI;
  if (found && isWanted) return found;
  if (process.platform === 'linux' && process.getuid?.() === 0) {
    // If that fails, the browser that is there does, too.
    await step('Installing a browser', installBrowser).catch((error) => {
      if (!found) throw error;
    });
  }
  const browser = findBrowser();
  if (browser) return browser;
  throw new CommandError(
    'This needs Chromium. Install it (Debian: "sudo apt install chromium"), or name it: VORNA_CHROMIUM=/path/to/chromium',
  );
}
