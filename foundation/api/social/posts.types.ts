export type PostVisibility = 'public' | 'mutual_follow' | 'fans' | 'private';

/** A picture of a post, as its sender's phone knows it. */
export interface PostMedia {
  url: string;
  width?: number;
  height?: number;
  mime?: string;
  /** Of the file. */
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

export interface SocialPost {
  id: string;
  /** The id is missing when the reposted post was deleted. */
  author: SocialAuthor;
  body: string;
  createdAt: string;
  visibility: PostVisibility;
  likeCount: number;
  commentCount: number;
  repostCount: number;
  viewCount: number;
  media: PostMedia[];
  likedByMe: boolean;
  /** May be a repost itself: the last one is where the chain began. */
  repostOf: SocialPost | null;
}
