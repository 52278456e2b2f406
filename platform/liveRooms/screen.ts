/** The phone would have to run a service of another kind for it. */
export const openScreen: (() => Promise<MediaStreamTrack>) | undefined = undefined;
