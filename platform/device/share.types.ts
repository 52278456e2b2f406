export interface ShareOptions {
  /** Title of the share dialog. */
  dialogTitle?: string;
  mimeType?: string;
}

/** Completes once the share dialog was used or left; fails where nothing can be shared. */
export type ShareFile = (uri: string, options: ShareOptions) => Promise<void>;
