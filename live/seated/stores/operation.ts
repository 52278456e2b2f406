import { AppError } from '@/foundation/errors/appError';
import { callNativeAPI } from './callNativeAPI';

/** From this code on a failure is a refusal with a text for the user. */
const FIRST_REFUSAL = 100_000;

export class LiveOperationError extends AppError {
  override name = 'LiveOperationError';
  constructor(
    message: string,
    /** The code of the rooms; missing when they gave no answer. */
    readonly code?: number,
    isUnreachable = false,
  ) {
    // Only refusals have a text for the user.
    const isRefusal = code !== undefined && code >= FIRST_REFUSAL;
    const words = message === NOT_SUPPORT ? 'seated.toast.notSupported' : () => message;
    const reason = isUnreachable ? 'offline' : isRefusal ? 'refused' : 'failed';
    super(reason, isRefusal ? words : undefined, message);
  }
}

/** The message of devices and browsers for operations that they don't support. */
const NOT_SUPPORT = 'NOT_SUPPORT';

/** The callbacks of every operation. Changed data comes through the states. */
export interface LiveOperationCallbacks {
  /** `data` is the answer of the rooms, if there is any. */
  onSuccess?(data?: unknown): void;
  onError?(error: LiveOperationError): void;
}

type Given<Params extends object> = Params & LiveOperationCallbacks;
export type LiveOperation<Params extends object> = (
  ...given: Partial<Params> extends Params ? [given?: Given<Params>] : [given: Given<Params>]
) => Promise<void>;

interface OperationOptions<Params extends object> {
  /** Required parameters: if one is missing or empty, nothing is sent. */
  needs?: readonly (keyof Params & string)[];
  /** The parameters to send, made from the given ones. */
  sends?(params: Params): object;
  /** Runs after a success, before `onSuccess`. */
  after?(): void;
}

const isMissing = (value: unknown) =>
  value === undefined || value === null || value === '' || (Array.isArray(value) && !value.length);

function missingText(names: readonly string[]): string {
  const last = names.at(-1) ?? '';
  if (names.length === 1) return `Missing required parameter: ${last}`;
  return `Missing required parameters: ${names.slice(0, -1).join(', ')} or ${last}`;
}

const asOperationError = (error: unknown) =>
  error instanceof LiveOperationError
    ? error
    : new LiveOperationError(error instanceof Error ? error.message : String(error));

export function operation<Params extends object = object>(
  api: string,
  { needs = [], sends = (params) => params, after }: OperationOptions<Params> = {},
): LiveOperation<Params> {
  return async (...[given]) => {
    const { onSuccess, onError, ...rest } = { ...given } as Given<Params>;
    const params = rest as unknown as Params;
    try {
      if (needs.some((name) => isMissing(params[name]))) {
        throw new LiveOperationError(missingText(needs));
      }
      const result = await callNativeAPI(api, { ...sends(params) });
      if (!result.success) {
        throw new LiveOperationError(result.error, result.code, result.isUnreachable);
      }
      after?.();
      onSuccess?.(result.data);
    } catch (error) {
      onError?.(asOperationError(error));
    }
  };
}
