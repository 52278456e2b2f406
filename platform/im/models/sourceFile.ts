/** A file as pickers, cameras and recorders hand it over; its address is local to this device. */
export interface SourceFile {
  uri: string;
  type?: string | null;
  name?: string | null;
  fileName?: string | null;
  size?: number | null;
  fileSize?: number | null;
  width?: number | null;
  height?: number | null;
  /** Milliseconds. */
  duration?: number | null;
  /** A local picture of a video's beginning. */
  snapshotPath?: string | null;
}
