import { publicPicture } from '@/platform/config/publicPicture';

/** The covers to choose from, which all devices load from the same address. */
export const COVERS = [
  'talk',
  'music',
  'games',
  'coffee',
  'books',
  'sports',
  'kitchen',
  'art',
  'garden',
  'travel',
  'pets',
  'night',
].map((name) => ({ name, url: publicPicture(`covers/${name}.webp`) }));
