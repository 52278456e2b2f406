export interface ShareOptions {
  /** Title of the share dialog. */
  dialogTitle?: string;
  mimeType?: string;
}

/** Completes once the share dialog is there; fails where nothing can be shared. */
export type ShareImage = (uri: string, options: ShareOptions) => Promise<void>;
