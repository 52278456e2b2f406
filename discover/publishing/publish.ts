import * as z from 'zod/mini';
import {
  createSocialPost,
  type PostMedia,
  type PostVisibility,
  type SocialPost,
} from '@/foundation/api/social';
import type { SocialTaskReward } from '@/foundation/api/socialReward';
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
import { addNewPost } from '@/discover/posts/knownPosts';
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

/** The words of a post that is not out yet outlive the app; its pictures are chosen again. */
const keptPost = z.object({ text: z.string(), visibility: z.literal(VISIBILITIES) });
type KeptPost = z.infer<typeof keptPost>;
const keptPostOf = accountRecord('vorna_unsent_post', recordBy(keptPost));

type Publisher = ReturnType<typeof createPublisher>;

/** Publishes behind whatever the user does next. Its state ends with the account: nobody sees or sends the post of another one. */
function createPublisher(isHere: () => boolean, kept: StoredRecord<KeptPost>) {
  const state = createStore<PublishState>(IDLE);
  const runs = latestOnly();
  let waiting: { post: PostToPublish; press: string } | undefined;
  void kept.read().then((post) => {
    if (!post?.text || state.get() !== IDLE) return;
    waiting = { post: { ...post, pictures: [] }, press: randomHex(16) };
    state.set({ ...IDLE, phase: 'failed' });
  });

  async function run(): Promise<void> {
    if (!waiting) return;
    const { post, press } = waiting;
    const isNewest = runs.begin();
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
      const made = await createSocialPost(post.text, { media, visibility: post.visibility, press });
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
    /** False while another one is on its way. */
    start(post: PostToPublish): boolean {
      if (isInFlight(state.get())) return false;
      // However often it is tried, the service knows the post by this name.
      waiting = { post, press: randomHex(16) };
      void kept.write({ text: post.text, visibility: post.visibility }).catch(() => undefined);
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
    leftOver(): PostToPublish | undefined {
      const { phase, isBannerShown } = state.get();
      return phase === 'failed' && !isBannerShown ? waiting?.post : undefined;
    },
    /** From here on the left-over is the writer's own draft, to send or to discard. */
    handOver(): void {
      if (!this.leftOver()) return;
      waiting = undefined;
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
