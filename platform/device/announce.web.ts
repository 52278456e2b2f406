import { once } from '@/foundation/flow/once';

/** A voice reads what comes into a log that it knows: a new one has to stand there first. */
const KNOWN_AFTER_MS = 100;
/** Long enough for any voice to notice it. */
const STAYS_MS = 5000;

/** Within a closed root: it is read aloud, and is nothing that anybody could see or find on the page. */
const openLog = once(() => {
  const host = document.createElement('div');
  const log = document.createElement('div');
  log.role = 'log';
  log.style.cssText = 'position:fixed;width:1px;height:1px;overflow:hidden;clip-path:inset(50%)';
  host.attachShadow({ mode: 'closed' }).append(log);
  document.body.append(host);
  return log;
});

/** Says something to whoever has the screen read aloud, once that voice is free. */
export function announce(words: string): void {
  const log = openLog();
  const line = document.createElement('div');
  line.textContent = words;
  setTimeout(() => log.append(line), KNOWN_AFTER_MS);
  setTimeout(() => line.remove(), KNOWN_AFTER_MS + STAYS_MS);
}
