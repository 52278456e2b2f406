import { openFilm } from './film';

/** The ending of a piece that holds only sound. */
export const BLACK_PIECE = '.black';

const SIZE = { width: 160, height: 96 };
/** Nothing to be seen, in VP8. */
const PICTURE = Buffer.from(
  'UAUAnQEqoABgAAqHCIWFiJmEiDgCAAYoDwh1VJruIdVSa7iHVUmu4h1VJruIdVSa7iG8AP7r1IA=',
  'base64',
);

/** For players that want a picture: the film of a live whose host has no camera. */
export function openBlackFilm(path: string, start: number) {
  const film = openFilm(path, 'vp8', SIZE, start);
  return {
    ...film,
    async start(): Promise<void> {
      await film.start();
      await film.addPicture({ data: PICTURE, isKey: true, at: start }, start);
    },
  };
}
