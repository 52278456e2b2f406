import { Refusal } from '@/local/api/answers';
import { isOwnAddress } from '@/local/api/ownAddress';
import type { Store } from '@/local/store/database';
import { isTooLargeToDraw } from './pictures';

/** The name of the file behind an address, however that is written. */
export function fileIn(url: string): string | undefined {
  try {
    const path = decodeURIComponent(new URL(url, 'http://localhost').pathname);
    return /\/files\/([0-9a-f]{32}\.\w+)$/.exec(path)?.[1];
  } catch {
    return undefined;
  }
}

const pointsBehind = (store: Store, url: string) =>
  store.get<{ points: number }>('SELECT points FROM files WHERE name = ?', fileIn(url) ?? '')
    ?.points;

/** Whether a picture that lies here would take a reader's phone hundreds of megabytes to draw. */
export const isHugePicture = (store: Store, url: string): boolean =>
  isTooLargeToDraw(pointsBehind(store, url) ?? 0);

/** Whether a picture was uploaded here, or comes with the services. */
const isHere = (url: string) =>
  url !== '' && isOwnAddress(url) && /^\/(files|pictures)\//.test(new URL(url).pathname);

/**
 * Why a picture can't stand for a person, group, post or live, where everybody loads it who sees them in a list. On
 * another host, it would tell its owner who looks at it. One of unknown size counts as too large: browsers may know its
 * format all the same.
 */
export function faultOfPicture(store: Store, url: string): Refusal | undefined {
  if (!isHere(url)) return new Refusal(400, ['Upload this picture first', '请先上传图片']);
  const isTooLarge = pointsBehind(store, url) === 0 || isHugePicture(store, url);
  return isTooLarge ? new Refusal(400, ['Choose a smaller picture', '图片尺寸过大']) : undefined;
}

export function requirePicture(store: Store, url: string): void {
  const fault = faultOfPicture(store, url);
  if (fault) throw fault;
}
