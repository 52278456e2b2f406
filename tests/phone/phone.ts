import { readFileSync } from 'node:fs';
import { createContext, Script } from 'node:vm';
import { build } from 'esbuild';
import { WebSocket } from 'ws';
import { readExpoModules } from './expoModules';
import { layout, misplaced } from './layout';
import type { Host, Shown } from './native/host';
import type { phone as native } from './native/phone';

/** Over which phones and wallets talk. */
const PUBLIC_RELAY = /^wss:\/\/relay\.walletconnect\.\w+/;
const PATIENCE_MS = 60_000;
/** A page is there when nothing of it has changed for so long; some never rest. */
const RESTS_MS = 100;
const RESTLESS_MS = 600;

const textOf = ({ props, children }: Shown): string =>
  typeof props.text === 'string' ? props.text : children.map(textOf).join('');
const labelOf = (shown: Shown) =>
  shown.props.accessibilityLabel ?? (shown.name === 'RCTText' ? textOf(shown) : undefined);
const parentsOf = (wanted: Shown, shown: readonly Shown[]): Shown[] => {
  const parent = shown.find(({ children }) => children.some(({ tag }) => tag === wanted.tag));
  return parent ? [parent, ...parentsOf(parent, shown)] : [];
};

export async function readScripts(bundle: string): Promise<Script[]> {
  const { outputFiles } = await build({
    entryPoints: ['tests/phone/native/phone.ts'],
    ...{ bundle: true, write: false, format: 'iife', define: { __DEV__: 'false' } },
  });
  const texts = [outputFiles[0]?.text ?? '', readFileSync(bundle, 'utf8')];
  return texts.map((text, at) => new Script(text, { filename: at ? 'app.js' : 'phone.js' }));
}

/**
 * Runs the app as it is built for Android. The phone around it is played: what the app draws is laid
 * out but not painted, and its modules have the functions that their Android sources name.
 */
export class Phone {
  /** Stands for the public one. */
  static relay = 'ws://127.0.0.1:9';
  readonly errors: string[] = [];
  private readonly timers = new Map<number, NodeJS.Timeout>();
  private readonly off = new AbortController();
  private readonly native: typeof native;
  private opened = '';
  private hasNetwork = true;
  private requests = 0;
  private lastChange = 0;
  private readonly lines = new Set<WebSocket>();
  /** The links that no app on this phone takes. */
  untaken: RegExp | undefined;

  constructor(
    scripts: readonly Script[],
    manifest: object,
    disk = new Map<string, string>(),
    startedBy: string | null = null,
  ) {
    const host: Host = {
      ...{ disk, expoModules: readExpoModules(), manifest: JSON.stringify(manifest) },
      ...{ startedBy, hasNetwork: () => this.hasNetwork },
      open: (url) => {
        if (this.untaken?.test(url)) return false;
        this.opened = url;
        return true;
      },
      layout: (roots) => {
        this.lastChange = Date.now();
        try {
          return layout(roots);
        } catch (error) {
          // The app can't read errors from outside it.
          this.errors.push(`The played phone: ${error instanceof Error ? error.stack : error}`);
          throw error;
        }
      },
      log: (level, text) => level >= 3 && this.errors.push(text),
      later: (run, ms, isAgain) => {
        if (this.off.signal.aborted) return 0;
        const timer = isAgain ? setInterval(run, ms) : setTimeout(run, ms);
        this.timers.set(Number(timer), timer);
        return Number(timer);
      },
      forget: (timer) => clearTimeout(this.timers.get(timer)),
      http: ({ body, ...request }, done) => {
        if (!this.hasNetwork) {
          setTimeout(done, 0, 'Network request failed');
          return () => undefined;
        }
        const given = new AbortController();
        const sent = body === undefined ? undefined : Buffer.from(body, 'latin1');
        this.requests += 1;
        const answered = async () => {
          const signal = AbortSignal.any([given.signal, this.off.signal]);
          const answer = await fetch(request.url, { ...request, body: sent, signal });
          const received = Buffer.from(await answer.arrayBuffer()).toString('latin1');
          done({ status: answer.status, headers: [...answer.headers], body: received });
        };
        answered()
          .catch((error: unknown) => done(String(error)))
          .finally(() => (this.requests -= 1));
        return () => given.abort();
      },
      connect: (url, on) => {
        // A phone hands over one message after another.
        const options = { allowSynchronousEvents: false };
        const line = new WebSocket(url.replace(PUBLIC_RELAY, Phone.relay), options);
        this.lines.add(line);
        if (!this.hasNetwork) line.terminate();
        this.off.signal.addEventListener('abort', () => line.terminate());
        line.on('open', () => on('open', ''));
        line.on('message', (data: Buffer, isBinary) =>
          isBinary ? on('binary', data.toString('base64')) : on('text', String(data)),
        );
        line.on('close', () => {
          this.lines.delete(line);
          on('close', '');
        });
        line.on('error', () => undefined);
        return {
          send: (text) => line.send(text),
          sendBinary: (base64) => line.send(Buffer.from(base64, 'base64')),
          close: () => line.close(),
        };
      },
    };
    const realm = createContext({ host }) as { phone: typeof native };
    for (const script of scripts) script.runInContext(realm);
    this.native = realm.phone;
    this.native.start();
  }

  /** The newest that carries this label or text. */
  async sees(label: string | RegExp): Promise<Shown> {
    const isMeant = (found: unknown) =>
      typeof label === 'string' ? found === label : label.test(String(found));
    for (const end = Date.now() + PATIENCE_MS; Date.now() < end;) {
      const found = this.native.shown().findLast((shown) => isMeant(labelOf(shown)));
      if (found) return found;
      await new Promise((resolve) => setTimeout(resolve, 50));
    }
    const shown = this.native.shown().map(labelOf).filter(Boolean).join(' | ');
    throw new Error(`"${label}" is not there, but ${shown}\n${this.errors.join('\n')}`);
  }

  async press(label: string): Promise<void> {
    const wanted = await this.sees(label);
    const button = [wanted, ...parentsOf(wanted, this.native.shown())].find(
      ({ props }) => props.onClick,
    );
    if (!button) throw new Error(`Nothing happens at "${label}"`);
    this.native.send(button, 'topClick');
  }

  async type(field: string, text: string): Promise<void> {
    this.native.send(await this.sees(field), 'topChange', { text, eventCount: 1 });
  }

  setNetwork(isThere: boolean): void {
    this.hasNetwork = isThere;
    if (!isThere) for (const line of this.lines) line.terminate();
    this.native.networkChanged();
  }

  /** Firebase reaches this phone elsewhere from now on. */
  renewAddress = (): void => this.native.renewAddress();

  /** Another window than the app's first one gets the button itself. */
  goBack(): void {
    const window = this.native.shown().findLast(({ name }) => name === 'RCTModalHostView');
    if (window) this.native.send(window, 'topRequestClose');
    else this.native.emit('hardwareBackPress');
  }

  /** Sends a message to the app as the page in a web view. */
  async hearPage(url: string, message: object): Promise<void> {
    const isPage = ({ name }: Shown) => name === 'RNCWebView';
    while (!this.native.shown().some(isPage)) {
      await new Promise((resolve) => setTimeout(resolve, 50));
    }
    const page = this.native.shown().find(isPage);
    if (page) this.native.send(page, 'topMessage', { data: JSON.stringify(message), url });
  }

  /** But those before the tabs, which lead on by themselves. */
  pages = (): string[] => this.native.pages().filter((page) => !/^(Splash|Login)$/.test(page));

  async isAt(page: string): Promise<void> {
    for (const end = Date.now() + PATIENCE_MS; this.native.page() !== page;) {
      if (Date.now() > end) throw new Error(`${page} does not open, but ${this.native.page()}`);
      await new Promise((resolve) => setTimeout(resolve, 50));
    }
  }

  async open(page: string, given: object = {}): Promise<void> {
    this.native.open(page, JSON.stringify(given));
    await this.isAt(page);
    const isAtRest = () => this.requests === 0 && Date.now() - this.lastChange > RESTS_MS;
    for (const end = Date.now() + RESTLESS_MS; !isAtRest() && Date.now() < end;) {
      await new Promise((resolve) => setTimeout(resolve, 20));
    }
  }

  /** Presses a button of the notification of a call, which outlives the app. */
  async chooseOnCall(action: 'open' | 'accept' | 'decline'): Promise<void> {
    while (!this.native.isCallNotified()) await new Promise((resolve) => setTimeout(resolve, 50));
    this.native.chooseOnCall(action);
  }

  /** Waits until the app opens another one, and gives the link that does it. */
  async leavesBy(): Promise<URL> {
    for (const end = Date.now() + PATIENCE_MS; Date.now() < end;) {
      const url = this.opened;
      if (url) {
        this.opened = '';
        this.goAway();
        return new URL(url);
      }
      await new Promise((resolve) => setTimeout(resolve, 50));
    }
    throw new Error(`No other app is opened\n${this.errors.join('\n')}`);
  }

  /** Another app has opened one of the app's own links. */
  returnBy(url: string): void {
    this.native.emit('appStateDidChange', { app_state: 'active' });
    this.native.emit('url', { url });
  }

  goAway = (): void => this.native.emit('appStateDidChange', { app_state: 'background' });

  /** Taps the notification of a message, which starts an app that was closed. */
  async tapMessage(): Promise<void> {
    while (!this.native.isMessageNotified()) {
      await new Promise((resolve) => setTimeout(resolve, 50));
    }
    this.native.tapMessage();
  }

  /** The cameras that it shows. */
  pictures = (): string[] =>
    this.native
      .shown()
      .filter(({ name }) => name === 'RTCVideoView')
      .map(({ props }) => String(props.streamURL));

  misplaced = (): string[] => misplaced(this.native.shown().slice(0, 1));

  switchOff(): void {
    this.off.abort();
    for (const timer of this.timers.values()) clearTimeout(timer);
  }
}
