import { publicPicture } from '@/platform/config/publicPicture';

/** Under which a live can stand in the list; everybody loads them from the same place. */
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
