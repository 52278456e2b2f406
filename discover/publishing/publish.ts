import * as z from 'zod/mini';
import { createSocialPost } from '@/foundation/api/social/posts';
import type { PostMedia, PostVisibility, SocialPost } from '@/foundation/api/social/posts.types';
import type { SocialTaskReward } from '@/foundation/api/social/reward';
import { uploadImage } from '@/foundation/api/uploads';
import { asFilledText } from '@/foundation/api/records';
import { apiError } from '@/foundation/api/apiError';
import { errorReason } from '@/foundation/errors/errorReason';
import { errorText } from '@/foundation/errors/errorText';
import { latestOnly } from '@/foundation/flow/latestOnly';
import { createStore, useStore } from '@/foundation/flow/store';
import { t } from '@/foundation/i18n/texts';
import { perAccount } from '@/foundation/session/perAccount';
import { accountRecord, recordBy, type StoredRecord } from '@/foundation/storage/storedRecord';
import { addNewPost } from '@/discover/posts/changePosts';
import { VISIBILITIES } from '@/discover/posts/visibilities';
import { randomHex } from '@/platform/device/random';
import {
  resolvePostRewardModalKind,
  showPostRewardReviewToast,
} from '@/tasks/rewards/socialReward';

/** A picture of this device, as it was chosen. */
export interface DraftPicture {
  uri: string;
  width?: number;
  height?: number;
  type?: string;
  fileSize?: number;
}

export interface PostToPublish {
  text: string;
  pictures: readonly DraftPicture[];
  visibility: PostVisibility;
}

export interface PublishState {
  phase: 'idle' | 'uploading' | 'publishing' | 'success' | 'failed';
  /** Of the pictures, from 0 to 1. */
  progress: number;
  startedAt: number;
  isBannerShown: boolean;
  /** Said of a failure. */
  message: string;
  reward?: SocialTaskReward;
}

/** With all its pictures, on a slow line. */
const LIMIT_MS = 90_000;
/** The last bit is the service's answer. */
const ALMOST = 0.99;

const IDLE: PublishState = {
  phase: 'idle',
  progress: 0,
  startedAt: 0,
  isBannerShown: false,
  message: '',
};

export const isInFlight = ({ phase }: PublishState): boolean =>
  phase === 'uploading' || phase === 'publishing';

/**
 * The words of a post that is not out yet outlive the app; its pictures are chosen again. It may be out all the same,
 * when only the answer was lost: by its name the service knows it.
 */
const keptPost = z.object({
  text: z.string(),
  visibility: z.literal(VISIBILITIES),
  press: z.optional(z.string()),
  /** Tell whether the same ones are chosen again. */
  pictureSizes: z.optional(z.array(z.string())),
});
type KeptPost = z.infer<typeof keptPost>;
const keptPostOf = accountRecord('vorna_unsent_post', recordBy(keptPost));

/** A post with the name that it has for the service, however often it is tried. */
interface NamedPost {
  post: PostToPublish;
  press: string;
  pictureSizes: readonly string[];
}

const sizesOf = ({ pictures }: PostToPublish) =>
  pictures.map(({ width, height, fileSize }) => `${width} ${height} ${fileSize}`);

/** Tried once more it keeps its name, also when its pictures were left out. */
function named(post: PostToPublish, before: NamedPost | undefined): NamedPost {
  const pictureSizes = sizesOf(post);
  const isSame =
    before?.post.text === post.text &&
    before.post.visibility === post.visibility &&
    (pictureSizes.length === 0 || String(pictureSizes) === String(before.pictureSizes));
  return isSame ? { ...before, post } : { post, press: randomHex(16), pictureSizes };
}

type Publisher = ReturnType<typeof createPublisher>;

/** Publishes behind whatever the user does next. Its state ends with the account: nobody sees or sends the post of another one. */
function createPublisher(isHere: () => boolean, kept: StoredRecord<KeptPost>) {
  const state = createStore<PublishState>(IDLE);
  const runs = latestOnly();
  let waiting: NamedPost | undefined;
  let request = new AbortController();
  void kept.read().then((post) => {
    if (!post?.text || state.get() !== IDLE) return;
    const { text, visibility, press = randomHex(16), pictureSizes = [] } = post;
    waiting = { post: { text, visibility, pictures: [] }, press, pictureSizes };
    state.set({ ...IDLE, phase: 'failed' });
  });

  async function run(): Promise<void> {
    if (!waiting) return;
    const { post, press } = waiting;
    const isNewest = runs.begin();
    request = new AbortController();
    const { signal } = request;
    const isWanted = () => isNewest() && isHere();
    const change = (next: Partial<PublishState>) => {
      if (isWanted()) state.set((now) => ({ ...now, ...next }));
    };
    const fail = (message: string) => change({ phase: 'failed', message });
    change({ ...IDLE, phase: 'uploading', startedAt: Date.now(), isBannerShown: true });
    const watchdog = setTimeout(() => {
      if (isInFlight(state.get())) fail(t('discover.publishTooSlow'));
    }, LIMIT_MS);
    try {
      const media = await upload(post.pictures, isWanted, (progress) => change({ progress }));
      // Whoever pressed "Retry" or signed out meanwhile wants nothing of this run any more.
      if (!isWanted()) return;
      change({ phase: 'publishing', progress: 1 });
      const { text, visibility } = post;
      const made = await createSocialPost(text, { media, visibility, press, signal });
      if (isWanted()) succeed(made.post, made.reward);
    } catch (error) {
      const isLate = errorReason(error) === 'timeout';
      fail(isLate ? t('discover.publishTimedOut') : errorText(error, 'discover.publishFailed'));
    } finally {
      clearTimeout(watchdog);
    }
  }

  function succeed(post: SocialPost, reward: SocialTaskReward | undefined): void {
    waiting = undefined;
    void kept.remove().catch(() => undefined);
    addNewPost(post);
    const hasPrize = resolvePostRewardModalKind(reward) !== 'none';
    if (!hasPrize && reward?.taskCode === 'post' && reward.status === 'review') {
      showPostRewardReviewToast();
    }
    state.set((now) => ({
      ...now,
      phase: 'success',
      isBannerShown: now.isBannerShown && !hasPrize,
      reward: hasPrize ? reward : undefined,
    }));
  }

  return {
    state,
    /** False while another one is on its way. `left`: what was left over, and has been gone on with. */
    start(post: PostToPublish, left = waiting): boolean {
      if (isInFlight(state.get())) return false;
      waiting = named(post, left);
      const { press, pictureSizes } = waiting;
      const { text, visibility } = post;
      void kept
        .write({ text, visibility, press, pictureSizes: [...pictureSizes] })
        .catch(() => undefined);
      void run();
      return true;
    },
    retry(): void {
      if (!isInFlight(state.get())) void run();
    },
    dismiss(): void {
      if (!isInFlight(state.get())) state.set((now) => ({ ...now, isBannerShown: false }));
    },
    /** What failed and was put aside, for its writer to go on with. */
    leftOver(): NamedPost | undefined {
      const { phase, isBannerShown } = state.get();
      return phase === 'failed' && !isBannerShown ? waiting : undefined;
    },
    /** From here on the left-over is the writer's own draft, to send or to discard. */
    handOver(): void {
      if (!this.leftOver()) return;
      waiting = undefined;
      // What still runs would publish it behind the writer's back.
      runs.cancel();
      request.abort();
      void kept.remove().catch(() => undefined);
    },
    dismissReward: () => state.set((now) => ({ ...now, reward: undefined })),
  };
}

/** One after another, in their order. */
async function upload(
  pictures: readonly DraftPicture[],
  isWanted: () => boolean,
  tell: (progress: number) => void,
): Promise<PostMedia[]> {
  const media: PostMedia[] = [];
  const tellShare = (done: number) => tell(Math.min(ALMOST, done / pictures.length));
  for (const { uri, width, height, type: mime, fileSize: bytes } of pictures) {
    if (!isWanted()) return [];
    const sent = await uploadImage(uri, (part, whole) =>
      tellShare(media.length + (whole > 0 ? part / whole : 0)),
    );
    const url = asFilledText(sent.url);
    if (!url) throw apiError(-1, 'failure.uploadImage');
    media.push({ url, width, height, mime, bytes });
    tellShare(media.length);
  }
  return media;
}

export const publisherOfAccount = perAccount((me, isHere): Publisher =>
  createPublisher(isHere, keptPostOf(me)),
);

const nobodys = createStore(IDLE);
/** How far the own post is. */
export const usePublishState = (): PublishState => useStore(publisherOfAccount()?.state ?? nobodys);
