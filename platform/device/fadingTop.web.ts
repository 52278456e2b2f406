/** Fades out the rows of a list at its top edge, for lists over a picture. */
export const FADING_TOP: object = {
  style: { flex: 1, maskImage: 'linear-gradient(transparent, black 28px)' },
};
