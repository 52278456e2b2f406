const canShare = 'getDisplayMedia' in (globalThis.navigator?.mediaDevices ?? {});

/** Shares the screen; the browser asks which one. Undefined in browsers that can't. */
export const captureScreen: (() => Promise<MediaStreamTrack>) | undefined = canShare
  ? async () => {
      const stream = await navigator.mediaDevices.getDisplayMedia({ video: true, audio: false });
      const [track] = stream.getVideoTracks();
      if (!track) throw new Error('There is no screen to show');
      return track;
    }
  : undefined;
