/** A file that the user has picked. Its address works on this device, while the app runs. */
export interface PickedFile {
  uri: string;
  /** Its media type, such as "image/png". */
  type: string;
  fileName: string;
  /** Bytes; 0 when unknown. */
  fileSize: number;
  /** Pixels, of pictures and videos. */
  width?: number;
  height?: number;
  /** Milliseconds, of videos. */
  duration?: number;
  /** A picture of a video's beginning. */
  snapshotPath?: string;
}

export type MediaKind = 'image' | 'video';

/** No side longer than `edge` px and no more pixels than `points`, compressed to `quality` (0 to 1). */
export interface Smaller {
  edge?: number;
  points?: number;
  quality: number;
}

export interface CameraChoice {
  smaller?: Smaller;
  /** The photo also stays among the phone's others, as large as it was taken. */
  isKept?: boolean;
}

export interface AlbumChoice {
  kinds: readonly MediaKind[];
  /** Not every dialog keeps to it: more may come, and whoever asked leaves them out. Without it, all are wanted. */
  most?: number;
  /** Makes pictures smaller. */
  smaller?: Smaller;
}
