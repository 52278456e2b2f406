/** The phone would have to run a service of another kind for it. */
export const captureScreen: (() => Promise<MediaStreamTrack>) | undefined = undefined;
