import { openFilm } from './film';

/** The file ending of a recorded piece that has only sound. */
export const BLACK_PIECE = '.black';

const SIZE = { width: 160, height: 96 };
/** A black picture in VP8. */
const PICTURE = Buffer.from(
  'UAUAnQEqoABgAAqHCIWFiJmEiDgCAAYoDwh1VJruIdVSa7iHVUmu4h1VJruIdVSa7iG8AP7r1IA=',
  'base64',
);

/** The film of a live whose host has no camera: sound, with one black picture, because players want one. */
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
