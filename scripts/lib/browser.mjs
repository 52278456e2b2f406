import { accessSync, constants } from 'node:fs';
import { delimiter, join } from 'node:path';
import { CommandError, run, step } from './run.mjs';

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];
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

/** A Chromium for the journeys, installed where the system's package manager can and may. */
export async function requireBrowser() {
  const found = findBrowser();
  if (found) return found;
  if (process.platform === 'linux' && process.getuid?.() === 0) {
    await step('Installing a browser', async () => {
      await run('apt-get', ['update', '-qq']);
      const packages = ['chromium', 'fonts-noto-cjk', 'fonts-noto-color-emoji'];
      await run('apt-get', ['install', '-y', '-qq', ...packages], {
        env: { DEBIAN_FRONTEND: 'noninteractive' },
      });
    });
    const installed = findBrowser();
    if (installed) return installed;
  }
  throw new CommandError(
    'The journeys need Chromium. Install it (Debian: "sudo apt install chromium"), or name it: VORNA_CHROMIUM=/path/to/chromium npm test',
  );
}
