/** The user's choice on the notification of an incoming call, as the native side stores it. */
export interface StoredCallChoice {
  action: string;
  callId: string;
  peerImUserId: string | null;
  mediaType: string | null;
}

export interface RedrawnPicture {
  uri: string;
  type: 'image/jpeg' | 'image/png';
  /** Bytes. */
  fileSize: number;
  /** Pixels. */
  width: number;
  height: number;
}

/**
 * The app's own native module, `modules/app-config`, which has the same methods in Kotlin. A build may
 * lack any of them.
 */
export interface NativeMethods {
  /** The first frame is drawn: the system measures how long the app took to start. */
  vornaAppRendered(): void;
  /** In layout units. */
  getNavigationBarBottomInset(): Promise<number>;
  /** Completes once the system's share sheet was started. */
  shareImage(path: string, title: string | null, mimeType: string): Promise<void>;
  /** Copies a local file into the folder "Vorna" of the phone's downloads. Before Android 10 the user has to allow it. */
  saveToDownloads(uri: string, name: string): Promise<void>;
  /**
   * Draws a local picture into a new file, upright, no side longer than `longest` px, as JPEG unless it is a
   * PNG. Null when it is so already, and for animations. Inverted, it is always drawn, as is its `centre`: a square
   * whose side is that part of the shorter one.
   */
  redrawPicture(
    uri: string,
    longest: number,
    quality: number,
    isInverted: boolean,
    centre?: number | null,
  ): Promise<RedrawnPicture | null>;
  /** The pixels of a local picture, four bytes each (red, green, blue, opacity), row by row from the top left. */
  pixelsOf(uri: string): Promise<Uint8Array>;
  isWindowFocused(): Promise<boolean>;
  /** True when the app has left the screen. */
  moveTaskToBackground(): Promise<boolean>;
  /** While a wallet app is open for us, and the state that its answer will carry. */
  setOkxWalletFlowGuard(isActive: boolean, state: string | null): void;
  setLiveImmersiveMode(isOn: boolean): void;
  /** Completes once the service runs. */
  startLiveMediaService(title: string, message: string, mode: string): Promise<void>;
  stopLiveMediaService(): Promise<void>;
  showIncomingCallNotification(
    callId: string,
    peerImUserId: string,
    mediaType: string,
    callerName: string,
  ): Promise<unknown>;
  /** Without an id, the notifications of all calls; the same for the ring. */
  cancelIncomingCallNotification(callId: string | null): Promise<void>;
  startIncomingCallRing(callId: string): Promise<void>;
  stopIncomingCallRing(callId: string | null): Promise<void>;
  /** Gives each choice once. */
  consumeCallNotificationAction(): Promise<StoredCallChoice | null>;
  /** "notification" or "callPopup"; true when the page was opened. */
  openIncomingCallSettings(kind: string): Promise<boolean>;
}

export interface NativeEvents {
  /** Something was chosen on a call's notification while the app runs. */
  callNotificationAction(): void;
}
