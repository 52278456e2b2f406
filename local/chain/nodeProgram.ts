import { spawn } from 'node:child_process';
import { createRequire } from 'node:module';

const GENESIS = Date.UTC(2025, 0, 1) / 1000;
// The program dies with this process, whatever ends it: then its standard input closes.
const GUARD = 'exec 3<&0; "$0" "$@" <&- & node=$!; (read _ <&3; kill $node) & wait $node';

export class ChainError extends Error {
  override name = 'ChainError';
  constructor(
    message: string,
    readonly code: number,
  ) {
    super(message);
  }
}

export interface ChainNode {
  /** Fails with a `ChainError` where the node itself refuses, or answers with more than so many bytes. */
  ask<T>(method: string, params?: readonly unknown[], largest?: number): Promise<T>;
  /** Resolves when the process has ended, by itself or by `stop`. */
  ended: Promise<void>;
  stop(): Promise<void>;
}

/** The program itself, from the package for this platform. Some platforms have none. */
function findProgram(): string {
  const architecture = process.arch === 'x64' ? 'amd64' : process.arch;
  const name = `@foundry-rs/anvil-${process.platform}-${architecture}`;
  const file = process.platform === 'win32' ? 'anvil.exe' : 'anvil';
  return createRequire(import.meta.url).resolve(`${name}/bin/${file}`);
}

/** States of past blocks that are kept, as public nodes do. */
const KEPT_STATES = 128;

/** Starts a node on a free port of its own choice; it mines only when told to. */
export async function startChainNode(chainId: number): Promise<ChainNode> {
  const options = ['--port', '0', '--chain-id', `${chainId}`, '--timestamp', `${GENESIS}`];
  options.push('--accounts', '0', '--no-mining', '--prune-history', `${KEPT_STATES}`);
  options.push('--no-request-size-limit');
  const isWindows = process.platform === 'win32';
  const [command = '', ...before] = isWindows
    ? [findProgram()]
    : ['sh', '-c', GUARD, findProgram()];
  // In a group of its own: Ctrl+C tells this process, which then ends the node in order.
  const child = spawn(command, [...before, ...options], { detached: !isWindows });
  const ended = new Promise<void>((resolve) => child.once('close', () => resolve()));

  const url = await new Promise<string>((resolve, reject) => {
    let said = '';
    child.stderr.on('data', (text) => (said += String(text)));
    child.stdout.on('data', (text) => {
      const address = /Listening on (\S+)/.exec((said += String(text)))?.[1];
      if (address) resolve(`http://${address}`);
    });
    child.once('error', reject);
    void ended.then(() => reject(new Error(`The chain's node ended: ${said.slice(-500)}`)));
  });
  child.stdout.removeAllListeners('data').resume();
  child.stderr.removeAllListeners('data').resume();

  return {
    ended,
    async ask<T>(method: string, params: readonly unknown[] = [], largest = Infinity) {
      const response = await fetch(url, {
        method: 'POST',
        headers: { 'Content-Type': 'application/json' },
        body: JSON.stringify({ jsonrpc: '2.0', id: 1, method, params }),
      });
      if (Number(response.headers.get('Content-Length')) > largest) {
        await response.body?.cancel();
        throw new ChainError('The answer is too large', -32005);
      }
      const { result, error } = (await response.json()) as {
        result: T;
        error?: { message: string; code: number };
      };
      if (error) throw new ChainError(error.message, error.code);
      return result;
    },
    async stop() {
      if (isWindows) child.kill();
      child.stdin.end();
      await ended;
    },
  };
}
