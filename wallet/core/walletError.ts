import { AppError } from '@/foundation/errors/appError';
import { phraseText, type Phrase } from '@/foundation/i18n/texts';
import type { walletErrorsTexts } from '@/foundation/i18n/texts/walletErrors';

type ReasonOf<Key> = Key extends `walletError.${infer Reason}` ? Reason : never;
export type WalletErrorReason = ReasonOf<keyof typeof walletErrorsTexts>;

/** The values that texts of errors can contain; each text needs some of them. */
const NO_VALUES = { bound: '', active: '', chainId: '', decimals: 0, details: '', name: '' };
type Values = Partial<typeof NO_VALUES>;

const phraseOf =
  (reason: WalletErrorReason, values: Values): Phrase =>
  (t) =>
    t(`walletError.${reason}`, { ...NO_VALUES, ...values });

/** A failure around wallets: decide by its `reason`, show it with `errorText`. */
export class WalletError extends AppError<WalletErrorReason> {
  override name = 'WalletError';
  constructor(reason: WalletErrorReason, values: Values = {}, cause?: unknown) {
    const phrase = phraseOf(reason, values);
    super(reason, phrase, phraseText(phrase, 'zh'));
    if (cause) this.cause = cause;
  }
}

/** The wallet may or may not have sent the transaction, so the user must not be told to pay again. */
export class WalletSignResultUnknown extends WalletError {
  override name = 'WalletSignResultUnknown';
  constructor(
    /** The state of the hand-off whose answer is missing. */
    readonly state: string,
  ) {
    super('resultUnknown');
  }
}

const CANCELLED: readonly WalletErrorReason[] = [
  'cancelled',
  'okxCancelled',
  'okxSignCancelled',
  'signCancelled',
  'bindCancelled',
  'sessionCleared',
];

/** A wallet that was asked to pay may still do so: the payer has left, or its answer was unclear or missing. */
export const mayStillBePaid = (error: unknown): boolean =>
  error instanceof WalletError && ['resultUnknown', 'cancelled'].includes(error.reason);

const USER_REFUSED = [4001, 5000];

function codeOf(error: unknown): number | undefined {
  if (typeof error !== 'object' || error === null) return undefined;
  const { code, data } = error as { code?: unknown; data?: { code?: unknown } };
  const given = code ?? data?.code;
  const isCode = typeof given === 'number' || (typeof given === 'string' && given.trim() !== '');
  return isCode && Number.isFinite(Number(given)) ? Number(given) : undefined;
}

export function walletErrorMessage(error: unknown): string {
  if (typeof error === 'object' && error !== null && 'message' in error) {
    return String(error.message);
  }
  return String(error);
}

/** Whether the user has cancelled in the wallet: that needs no error message. */
export function isWalletUserRejected(error: unknown): boolean {
  if (error instanceof WalletError) return CANCELLED.includes(error.reason);
  const message = walletErrorMessage(error);
  return (
    USER_REFUSED.includes(codeOf(error) ?? 0) ||
    message === 'Chain is not supported' ||
    /cancel|reject|已取消|用户取消|用户拒绝/i.test(message)
  );
}

export const isChainNotAdded = (error: unknown): boolean =>
  codeOf(error) === 4902 ||
  /unrecognized chain|chain not added|unknown chain id/i.test(walletErrorMessage(error));
