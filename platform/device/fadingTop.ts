/** For a list over a picture: what leaves it at the top fades out, and isn't cut. */
export const FADING_TOP: object = { fadingEdgeLength: { start: 28, end: 0 } };
