import { once } from '@/foundation/flow/once';

/** Screen readers read what is added to a log, once they know it: a new log has to exist for a moment first. */
const KNOWN_AFTER_MS = 100;
/** Long enough for any voice to notice it. */
const STAYS_MS = 5000;

/** A log in a closed shadow root: it is read aloud, but can't be seen or found on the page. */
const openLog = once(() => {
  const host = document.createElement('div');
  const log = document.createElement('div');
  log.role = 'log';
  log.style.cssText = 'position:fixed;width:1px;height:1px;overflow:hidden;clip-path:inset(50%)';
  host.attachShadow({ mode: 'closed' }).append(log);
  document.body.append(host);
  return log;
});

/** Has a screen reader say a text, after what it is saying now. */
export function announce(words: string): void {
  const log = openLog();
  const line = document.createElement('div');
  line.textContent = words;
  setTimeout(() => log.append(line), KNOWN_AFTER_MS);
  setTimeout(() => line.remove(), KNOWN_AFTER_MS + STAYS_MS);
}
