/** For a list over a picture: what leaves it at the top fades out, and isn't cut. */
export const FADING_TOP: object = {
  style: { flex: 1, maskImage: 'linear-gradient(transparent, black 28px)' },
};
