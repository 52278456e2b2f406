/** Fades out the rows of a list at its top edge, for lists over a picture. */
export const FADING_TOP: object = { fadingEdgeLength: { start: 28, end: 0 } };
