export type PageFailure = 'network' | 'timeout' | 'server' | 'crash' | 'unknown';

/** Words may stand apart or together: "timed out", "timedout". */
const words = (...phrases: string[]) =>
  new RegExp(phrases.map((phrase) => phrase.replaceAll(' ', '\\s*')).join('|'));

const TIMEOUT = words('timeout', 'time out', 'timed out', 'err_connection_timed_out');
const NETWORK = words(
  ...['certificate', 'ssl', 'tls', 'secure connection', 'untrusted', 'err_cert', 'offline', 'dns'],
  ...['not connected to internet', 'internet disconnected', 'name not resolved', 'lookup'],
  ...['cannot find host', 'unknown host', 'connection lost', 'connection refused'],
  ...['connection aborted', 'network unreachable', 'cannot connect', 'err_name_not_resolved'],
  ...['err_internet_disconnected', 'err_connection'],
);
const TIMEOUT_CODES = ['-1001'];
const NETWORK_CODES = ['-1003', '-1004', '-1005', '-1006', '-1009', '-1200', '-1202'];

export function classifyLoadError(code: string, description: string): PageFailure {
  const plainCode = code.trim();
  const text = `${plainCode} ${description}`.toLowerCase();
  if (TIMEOUT.test(text) || TIMEOUT_CODES.includes(plainCode)) return 'timeout';
  if (NETWORK.test(text) || NETWORK_CODES.includes(plainCode)) return 'network';
  return 'unknown';
}

export const classifyStatus = (status: number): PageFailure =>
  status >= 500 ? 'server' : 'unknown';
