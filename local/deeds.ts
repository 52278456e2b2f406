/** Actions of people that the task center may reward. */
export type Deed =
  /** Only with a picture: plain words earn nothing. */
  | 'post'
  | 'like'
  | 'comment'
  | 'repost'
  | 'follow'
  | 'message'
  | 'share'
  | 'redpacket'
  | 'live'
  | 'assistant';

export interface Reward {
  taskCode: string;
  status: 'credited' | 'review' | 'lost';
  points: number;
  won?: boolean;
  todayCount?: number;
  dailyLimit?: number | null;
}

/**
 * `about` names what it was done to (the id of a post, a person, …): undone and done again, it counts once.
 * `source` is where it was done, as `sourceOf` has it.
 */
type Count = (userID: string, deed: Deed, about: string, source?: string) => Reward | undefined;

/** Services report here what somebody has done, and get the reward at once. */
export interface Deeds {
  recordDeed: Count;
  /** Called by the task center, which decides about rewards. */
  countBy(count: Count): void;
}

export function createDeeds(): Deeds {
  let count: Count = () => undefined;
  return {
    recordDeed: (...told) => count(...told),
    countBy: (next) => void (count = next),
  };
}
