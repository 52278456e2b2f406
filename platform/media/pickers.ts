import { getDocumentAsync } from 'expo-document-picker';
import {
  launchCameraAsync,
  launchImageLibraryAsync,
  type ImagePickerAsset,
  type ImagePickerResult,
  type MediaType,
} from 'expo-image-picker';
import { getThumbnailAsync } from 'expo-video-thumbnails';
import { Image } from 'react-native';
import { nativeMethod } from '@/platform/config/nativeMethods';
import { keepTakenPhoto } from '@/platform/device/album';
import { deviceFiles } from '@/platform/files/deviceFiles';
import { requestMediaPermission } from './permissions';
import type { AlbumChoice, CameraChoice, MediaKind, PickedFile, Smaller } from './pickers.types';

/** No compression by the picker: it would unpack the whole picture, which fails for large ones. */
const AS_IT_IS = 1;
const MEDIA: Record<MediaKind, MediaType> = { image: 'images', video: 'videos' };

/** Adds the size of a picture or video, and a video's first frame. Facts that can't be read are left out. */
export async function withMediaFacts(file: PickedFile): Promise<PickedFile> {
  try {
    if (file.type.startsWith('video/')) {
      const { uri, width, height } = await getThumbnailAsync(file.uri, { time: 0 });
      return { ...file, width, height, snapshotPath: uri };
    }
    if (file.type.startsWith('image/') && !file.width) {
      return { ...file, ...(await Image.getSize(file.uri)) };
    }
  } catch (error) {
    console.warn('[media] size not read', error);
  }
  return file;
}

const toFile = ({ uri, width, height, ...asset }: ImagePickerAsset): PickedFile => {
  const isVideo = asset.type === 'video';
  return {
    uri,
    type: asset.mimeType ?? (isVideo ? 'video/mp4' : 'image/jpeg'),
    fileName: asset.fileName ?? (isVideo ? 'video.mp4' : 'image.jpg'),
    fileSize: asset.fileSize ?? 0,
    width,
    height,
    ...(isVideo && { duration: asset.duration ?? 0 }),
  };
};

/** Some phones keep photos in a form that others can't show. */
const SHOWN_BY_FEW = /^image\/hei[cf]/;
const AS_SENT = { edge: 4000, quality: 0.9 };

/** The longest side that it may have; undefined where it is small enough. */
function edgeFor({ width = 0, height = 0 }: PickedFile, { edge, points = Infinity }: Smaller) {
  const scale = Math.sqrt(points / (width * height));
  return edge ?? (scale < 1 ? Math.floor(Math.max(width, height) * scale) : undefined);
}

/** Makes a picture smaller or converts it; returns the same file when no change is needed, or it can't be read. */
async function asWanted(file: PickedFile, smaller?: Smaller): Promise<PickedFile> {
  const edge = smaller && edgeFor(file, smaller);
  if (edge === undefined && !SHOWN_BY_FEW.test(file.type)) return file;
  const { quality } = smaller ?? AS_SENT;
  try {
    const drawn = await nativeMethod('redrawPicture')?.(
      file.uri,
      edge ?? AS_SENT.edge,
      quality,
      false,
    );
    if (!drawn) return file;
    const isSameKind = drawn.type === file.type;
    const fileName = isSameKind ? file.fileName : file.fileName.replace(/(\.\w+)?$/, '.jpg');
    return { ...file, ...drawn, fileName };
  } catch (error) {
    console.warn('[media] picture stays as it is', error);
    return file;
  }
}

const toFiles = ({ assets }: ImagePickerResult, smaller?: Smaller) =>
  Promise.all((assets ?? []).map((asset) => asWanted(toFile(asset), smaller)));

/** The album tells whoever chooses that it takes no more. */
const MOST_AT_ONCE = 9;

/** Pictures and videos out of the album; none when the user gives up. */
export async function pickFromAlbum({
  kinds,
  most = MOST_AT_ONCE,
  smaller,
}: AlbumChoice): Promise<PickedFile[]> {
  const chosen = await launchImageLibraryAsync({
    mediaTypes: kinds.map((kind) => MEDIA[kind]),
    allowsMultipleSelection: most > 1,
    selectionLimit: most,
    orderedSelection: true,
    quality: AS_IT_IS,
  });
  return toFiles(chosen, smaller);
}

/** A new picture or video; "refused" when the app may not use the camera. */
export async function takeWithCamera(
  kind: MediaKind,
  { smaller, isKept = false }: CameraChoice = {},
): Promise<PickedFile[] | 'refused'> {
  if (!(await requestMediaPermission('camera'))) return 'refused';
  const taken = await launchCameraAsync({ mediaTypes: MEDIA[kind], quality: AS_IT_IS });
  for (const { uri } of isKept ? (taken.assets ?? []) : []) {
    keepTakenPhoto(uri).catch((error: unknown) => console.warn('[media] photo not kept', error));
  }
  return toFiles(taken, smaller);
}

/** The folder in which the camera writes photos for the picker; they stay there if the app was closed meanwhile. */
const FROM_CAMERA = `${deviceFiles.cacheFolder}ImagePicker`;

/** The photo of a camera that was opened at `since`, when the app was closed meanwhile. */
export async function findLeftPhoto(since: number, smaller: Smaller) {
  const files = await deviceFiles.filesIn(FROM_CAMERA);
  const photo = files.find(({ size, modifiedAt }) => size > 0 && modifiedAt >= since);
  if (!photo) return undefined;
  const { path: uri, size: fileSize } = photo;
  const file = { uri, type: 'image/jpeg', fileName: 'image.jpg', fileSize };
  return asWanted(await withMediaFacts(file), smaller);
}

/** A phone's decoder doesn't tell when a part of a picture is missing. */
export const isWholePicture = async (_uri: string): Promise<boolean> => true;

/** Any files of the device. */
export async function pickDocuments(most = Infinity): Promise<PickedFile[]> {
  const { assets } = await getDocumentAsync({ multiple: most > 1, copyToCacheDirectory: true });
  return (assets ?? []).map(({ uri, mimeType, name, size }) => ({
    uri,
    type: mimeType ?? 'application/octet-stream',
    fileName: name,
    fileSize: size ?? 0,
  }));
}
