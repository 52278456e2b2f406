import { spawn } from 'node:child_process';

/** Shows the app in the user's browser, where there is a screen to show it on. */
export function openBrowser(address) {
  const hasScreen =
    process.platform !== 'linux' || process.env.DISPLAY || process.env.WAYLAND_DISPLAY;
  if (!hasScreen || !process.stdout.isTTY || process.env.CI) return;
  const [command, ...args] = {
    darwin: ['open', address],
    win32: ['cmd', '/c', 'start', address],
  }[process.platform] ?? ['xdg-open', address];
  const opener = spawn(command, args, { stdio: 'ignore', detached: true });
  opener.on('error', () => console.info(`Open ${address} in your browser.`));
  opener.unref();
}
