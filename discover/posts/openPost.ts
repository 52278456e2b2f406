import type { SocialPost } from '@/foundation/api/social/posts.types';
import { createStore } from '@/foundation/flow/store';
import { onAccountChange } from '@/foundation/session/perAccount';

/** What lies over the pages now: the sheet of one post. */
export interface OpenPost {
  post: SocialPost;
  sheet: 'options' | 'comments';
  /** Leaves the page that showed it, once it is gone. */
  onGone?: () => void;
}

export const openPost = createStore<OpenPost | null>(null);

export const openPostOptions = (post: SocialPost, onGone?: () => void): void =>
  openPost.set({ post, sheet: 'options', onGone });
export const openComments = (post: SocialPost): void => openPost.set({ post, sheet: 'comments' });
export const closePost = (): void => openPost.set(null);

onAccountChange(closePost);
