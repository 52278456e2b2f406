import { landscape, paintPng } from '@/local/seed/painter';

const PLACES = [
  ['Evening at the harbor', '#2B3A67', '#F2A65A', 'Dusk'],
  ['First light', '#5B8DEF', '#FFD9A0', 'Morning'],
  ['The green hour', '#1F4D3A', '#CFE8A9', 'Afternoon'],
  ['After the rain', '#4B5D78', '#B9C7D9', 'Noon'],
  ['Last train', '#3A1C4A', '#F06C9B', 'Night'],
  ['Poppies', '#F9B384', '#D64545', 'Afternoon'],
  ['Long summer', '#47A8BD', '#F5E663', 'Noon'],
  ['North', '#0B2545', '#8DA9C4', 'Night'],
] as const;

/** Three for each place. Higher ids have no picture: painting takes its time, and anybody may ask for one. */
export const postcardCount = 3 * PLACES.length;

function placeOf(tokenId: string) {
  const number = Number(tokenId);
  const isOurs = Number.isInteger(number) && number <= postcardCount;
  return isOurs ? PLACES[(number - 1) % PLACES.length] : undefined;
}

/** The metadata of a postcard NFT, as a file on the web would have it. */
export function describePostcard(tokenId: string, artUrl: (name: string) => string) {
  const place = placeOf(tokenId);
  return {
    name: place ? place[0] : `Postcard ${tokenId}`,
    image: artUrl(`postcards/${tokenId}.png`),
    imageThumbnail: artUrl(`postcards/${tokenId}.png?size=160`),
    attributes: place ? [{ trait_type: 'Hour', value: place[3] }] : [],
  };
}

const painted = new Map<string, Buffer>();

export function paintPostcard(tokenId: string, width: number): Buffer | undefined {
  const place = placeOf(tokenId);
  if (!place) return undefined;
  const key = `${Number(tokenId)}:${width}`;
  const known = painted.get(key);
  if (known) return known;
  const picture = paintPng(landscape(place[1], place[2], Number(tokenId)), width, (width * 3) / 4);
  painted.set(key, picture);
  return picture;
}
