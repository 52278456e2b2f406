export interface ToastRequest {
  type?: 'success' | 'error' | 'info' | 'reward';
  text1?: string;
  text2?: string;
  /** The content of a "reward" toast. */
  props?: RewardToast;
  position?: 'top' | 'bottom';
  /** Distance from the top edge. */
  topOffset?: number;
  /** Milliseconds on screen. */
  visibilityTime?: number;
  /** False keeps it until `hideToast`. */
  autoHide?: boolean;
}

export interface RewardToast {
  title?: string;
  amount?: string;
  /** The reward waits for a review. */
  review?: boolean;
  reviewText?: string;
}

export type CompleteToast = ToastRequest &
  Required<Pick<ToastRequest, 'type' | 'topOffset' | 'visibilityTime'>>;

const SHORTEST = 3500;
const LONGEST = 14_000;
const PER_CHARACTER = 45;

function lengthOf(text: unknown): number {
  return typeof text === 'string' ? text.length : 0;
}

/** A long text stays long enough to be read. */
export function completeToast(request: ToastRequest): CompleteToast {
  const length = lengthOf(request.text1) + lengthOf(request.text2);
  return {
    ...request,
    type: request.type ?? 'info',
    topOffset: request.topOffset ?? 56,
    visibilityTime: request.visibilityTime ?? Math.min(LONGEST, SHORTEST + PER_CHARACTER * length),
  };
}
