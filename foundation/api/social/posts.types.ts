export type PostVisibility = 'public' | 'mutual_follow' | 'fans' | 'private';

/** A picture of a post, as its sender's phone knows it. */
export interface PostMedia {
  url: string;
  width?: number;
  height?: number;
  mime?: string;
  /** The size of the file. */
  bytes?: number;
}

export interface SocialAuthor {
  userId: string;
  name: string;
  profileImage: string | null;
  /** Carries a verified mark. */
  isOfficial: boolean;
  following: boolean | null;
  /** Their own description. */
  about?: string | null;
}

/** The author's choices for a post, beside its words and pictures. */
export interface PostSettings {
  visibility: PostVisibility;
}

export interface SocialPost extends PostSettings {
  id: string;
  /** The id is missing when the reposted post was deleted. */
  author: SocialAuthor;
  body: string;
  createdAt: string;
  likeCount: number;
  commentCount: number;
  repostCount: number;
  viewCount: number;
  media: PostMedia[];
  likedByMe: boolean;
  /** May be a repost itself: the last one is where the chain began. */
  repostOf: SocialPost | null;
}
