/** The settings of a new live. */
export interface LiveSettings {
  title: string;
  /** Empty until one is chosen. */
  coverURL: string;
  isPrivate: boolean;
  /** The code of a private room, which lets people enter. */
  accessCode: string;
}

export const noLiveSettings: LiveSettings = {
  title: '',
  coverURL: '',
  isPrivate: false,
  accessCode: '',
};

const SHORTEST_CODE = 4;

/** False for a private room whose code is too short to be safe. */
export const hasValidAccessCode = ({ isPrivate, accessCode }: LiveSettings): boolean =>
  !isPrivate || accessCode.trim().length >= SHORTEST_CODE;

/** In bytes, as the service counts it. */
const LONGEST_TITLE = 100;

export const isTitleTooLong = (title: string): boolean =>
  new TextEncoder().encode(title).length > LONGEST_TITLE;
