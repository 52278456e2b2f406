/*
 * Puts the globals that the app's bundle expects onto the global object: base64, text encoding,
 * timers, frames, logging and a few flags of the engine. Timers and logs go through `host`, and
 * callbacks run inside `call`, so an error in one is logged instead of thrown. It must be loaded
 * before the bundle, whose own `__d` has to meet the setter below.
 */
import { app, bytesOf, call, encode, host } from './host';

/** The phone's engine has of the web only this. */
const LETTERS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/';

export function btoa(binary: string): string {
  let text = '';
  for (let at = 0; at < binary.length; at += 3) {
    const [a = 0, b = 0, c = 0] = bytesOf(binary.slice(at, at + 3));
    const bits = (a << 16) | (b << 8) | c;
    text += [18, 12, 6, 0].map((shift) => LETTERS[(bits >> shift) & 63]).join('');
  }
  // "Hi" gives "SGkA" with a zero as third byte; one byte is missing, so the last letter turns
  // into "=".
  const missing = (3 - (binary.length % 3)) % 3;
  return text.slice(0, text.length - missing) + '='.repeat(missing);
}

function atob(text: string): string {
  let binary = '';
  let bits = 0;
  let count = 0;
  for (const letter of text.replace(/[=\s]/g, '')) {
    // For "SG", 18 << 6 | 6 is 1158; of its 12 bits the upper 8 are 72, an "H". Older bits stay in
    // `bits`, but the mask drops them.
    bits = (bits << 6) | LETTERS.indexOf(letter);
    count += 6;
    if (count < 8) continue;
    count -= 8;
    binary += String.fromCharCode((bits >> count) & 255);
  }
  return binary;
}

class TextEncoder {
  encode = (text = '') => bytesOf(encode(String(text)));
}

const timer =
  (isAgain: boolean) =>
  (run: () => void, ms = 0, ...given: unknown[]) =>
    host.later(() => call(run, ...given), ms, isAgain);
const forget = (id: number) => host.forget(id);
const now = () => Date.now();

Object.assign(app, {
  ...{ global: app, window: app, self: app, btoa, atob, TextEncoder },
  ...{ setTimeout: timer(false), setInterval: timer(true) },
  ...{ clearTimeout: forget, clearInterval: forget, cancelAnimationFrame: forget },
  requestAnimationFrame: (run: (at: number) => void) => host.later(() => call(run, now()), 16),
  performance: { now },
  nativePerformanceNow: now,
  nativeLoggingHook: (text: string, level: number) => host.log(level, text),
  HermesInternal: {
    hasPromise: () => true,
    useEngineQueue: () => true,
    getRuntimeProperties: () => ({}),
  },
  RN$Bridgeless: true,
  // Animations run in the app's own code, as in a browser.
  jest: {},
});

/** The package that carries work over to the phone's other thread. */
const isWorklets = (module: unknown) =>
  /_WORKLETS_BUNDLE_MODE_ENABLED ?= ?(false|!1)/.test(String(module));

type Define = (module: unknown, ...rest: unknown[]) => void;
let define: Define;
// The module runtime assigns its define function here; the setter keeps it wrapped, and the getter
// hands out the wrapper.
Object.defineProperty(app, '__d', {
  get: () => define,
  set(real: Define) {
    define = (module, ...rest) => real(isWorklets(module) ? standIn : module, ...rest);
  },
});
function standIn(...given: { exports: unknown }[]) {
  // Metro passes `module` to a factory as the fifth argument.
  const [, , , , module] = given;
  // eslint-disable-next-line @typescript-eslint/no-require-imports
  if (module) module.exports = require('react-native-worklets/src/mock');
}
