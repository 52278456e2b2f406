/** What a host decides before going live. */
export interface LiveSettings {
  title: string;
  /** Empty until one is chosen. */
  coverURL: string;
  isPrivate: boolean;
  /** Of a private room; whoever knows it may come in. */
  accessCode: string;
}

export const noLiveSettings: LiveSettings = {
  title: '',
  coverURL: '',
  isPrivate: false,
  accessCode: '',
};

const SHORTEST_CODE = 4;

/** False for a private room whose code is too short to keep anybody out. */
export const hasValidAccessCode = ({ isPrivate, accessCode }: LiveSettings): boolean =>
  !isPrivate || accessCode.trim().length >= SHORTEST_CODE;

/** In the bytes that a title takes on its way. */
const LONGEST_TITLE = 100;

export const isTitleTooLong = (title: string): boolean =>
  new TextEncoder().encode(title).length > LONGEST_TITLE;
