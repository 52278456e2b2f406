import type { ExpoModule } from '@/tests/phone/expoModules';

/** A native view that the app has created. */
export interface Shown {
  tag: number;
  name: string;
  props: Record<string, unknown>;
  children: Shown[];
  /** The app's own name for it, to send events to. */
  handle: unknown;
}

export interface Box {
  x: number;
  y: number;
  width: number;
  height: number;
}

export interface HttpRequest {
  method: string;
  url: string;
  headers: [string, string][];
  /** A character for each byte. */
  body?: string;
}
export interface HttpAnswer {
  status: number;
  headers: [string, string][];
  body: string;
}

/** The functions and data that the test gives to the played phone. Only texts, numbers and plain records pass. */
export interface Host {
  /** Texts on disk outlive the app. */
  disk: Map<string, string>;
  expoModules: ExpoModule[];
  hasNetwork(): boolean;
  /** The link that has started the app. */
  startedBy: string | null;
  /** Whether another app takes this link. */
  open(url: string): boolean;
  /** The build's settings, as JSON. */
  manifest: string;
  log(level: number, text: string): void;
  later(run: () => void, ms: number, isAgain?: boolean): number;
  forget(timer: number): void;
  http(request: HttpRequest, done: (answer: HttpAnswer | string) => void): () => void;
  connect(
    url: string,
    on: (event: 'open' | 'text' | 'binary' | 'close', data: string) => void,
  ): { send(text: string): void; sendBinary(base64: string): void; close(): void };
  layout(roots: readonly Shown[]): ReadonlyMap<number, Box>;
}

declare global {
  var host: Host;
}
export const { host } = globalThis;

/** The app's globals, which nobody has typed for this place. */
// eslint-disable-next-line @typescript-eslint/no-explicit-any
export const app = globalThis as any;

// eslint-disable-next-line @typescript-eslint/no-explicit-any
export type Native = any;
export const nothing = () => undefined;

/** An error ends neither the phone nor the other things it does. */
export function call(run: (...given: Native[]) => unknown, ...given: unknown[]): void {
  try {
    run(...given);
  } catch (error) {
    host.log(3, String((error as Error)?.stack ?? error));
  }
}

export const bytesOf = (text: string) =>
  Uint8Array.from(text, (character) => character.charCodeAt(0));
export const binaryOf = (bytes: Uint8Array) =>
  Array.from(bytes, (byte) => String.fromCharCode(byte)).join('');
export const encode = (text: string) => unescape(encodeURIComponent(text));
export const decode = (binary: string) => decodeURIComponent(escape(binary));
