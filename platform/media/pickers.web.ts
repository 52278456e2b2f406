import type { AlbumChoice, CameraChoice, MediaKind, PickedFile, Smaller } from './pickers.types';

interface Question {
  accept: string;
  most?: number;
  /** Opens the camera where a browser has one. */
  capture?: boolean;
}

/** The browser's own file dialog, which can be opened only in answer to a tap. */
function ask({ accept, most = Infinity, capture }: Question): Promise<File[]> {
  return new Promise((resolve) => {
    const input = document.createElement('input');
    input.type = 'file';
    input.accept = accept;
    input.multiple = most > 1;
    if (capture) input.capture = 'environment';
    input.onchange = () => resolve([...(input.files ?? [])]);
    input.oncancel = () => resolve([]);
    input.click();
  });
}

export const toFile = (file: File): PickedFile => ({
  uri: URL.createObjectURL(file),
  type: file.type || 'application/octet-stream',
  fileName: file.name,
  fileSize: file.size,
});

const happened = (target: HTMLMediaElement | HTMLImageElement, event: string) =>
  new Promise<void>((resolve, reject) => {
    target.addEventListener(event, () => resolve(), { once: true });
    target.addEventListener('error', () => reject(new Error('unreadable media')), { once: true });
  });

async function readImage(uri: string): Promise<Partial<PickedFile>> {
  const image = new Image();
  image.src = uri;
  await happened(image, 'load');
  return { width: image.naturalWidth, height: image.naturalHeight };
}

async function readVideo(uri: string): Promise<Partial<PickedFile>> {
  const video = document.createElement('video');
  video.muted = true;
  video.src = uri;
  await happened(video, 'loadedmetadata');
  // Browsers draw a frame only once the video has been moved to it.
  video.currentTime = 0.1;
  await happened(video, 'seeked');
  const { videoWidth: width, videoHeight: height, duration } = video;
  const canvas = new OffscreenCanvas(width, height);
  canvas.getContext('2d')?.drawImage(video, 0, 0);
  const picture = await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.8 });
  return {
    width,
    height,
    duration: Number.isFinite(duration) ? Math.round(duration * 1000) : 0,
    snapshotPath: URL.createObjectURL(picture),
  };
}

/** Adds the size of a picture or video, and a video's first frame. Facts that can't be read are left out. */
export async function withMediaFacts(file: PickedFile): Promise<PickedFile> {
  try {
    if (file.type.startsWith('video/')) return { ...file, ...(await readVideo(file.uri)) };
    if (file.type.startsWith('image/')) return { ...file, ...(await readImage(file.uri)) };
  } catch (error) {
    console.warn('[media] size not read', error);
  }
  return file;
}

/** Runs in a thread of its own: to draw a large photo smaller takes half a second. */
const SHRINK = `
const shrink = async ({ file, width, height, type, quality }) => {
  const picture = await createImageBitmap(file, {
    resizeWidth: width, resizeHeight: height, resizeQuality: 'medium',
  });
  const canvas = new OffscreenCanvas(width, height);
  canvas.getContext('bitmaprenderer').transferFromImageBitmap(picture);
  return canvas.convertToBlob({ type, quality });
};
onmessage = ({ data }) => shrink(data).then(postMessage, (error) => postMessage(String(error)));`;

interface Shrinking {
  file: File;
  width: number;
  height: number;
  type: string;
  quality: number;
}

async function shrink(task: Shrinking): Promise<Blob> {
  const address = URL.createObjectURL(new Blob([SHRINK], { type: 'text/javascript' }));
  const worker = new Worker(address);
  try {
    return await new Promise((resolve, reject) => {
      worker.onmessage = ({ data }: MessageEvent<Blob | string>) =>
        typeof data === 'string' ? reject(new Error(data)) : resolve(data);
      worker.onerror = ({ message }) => reject(new Error(message));
      worker.postMessage(task);
    });
  } finally {
    worker.terminate();
    URL.revokeObjectURL(address);
  }
}

/** Makes a picture smaller; returns the same file when no change is needed, or it can't be read. */
async function withinBounds(
  file: File,
  { edge = Infinity, points = Infinity, quality }: Smaller,
): Promise<File> {
  const uri = URL.createObjectURL(file);
  const { width = 0, height = 0 } = await readImage(uri).catch(() => ({}) as Partial<PickedFile>);
  URL.revokeObjectURL(uri);
  const scale = Math.min(edge / Math.max(width, height), Math.sqrt(points / (width * height)));
  if (!(scale < 1)) return file;
  const type = file.type === 'image/png' ? 'image/png' : 'image/jpeg';
  const size = { width: Math.round(width * scale), height: Math.round(height * scale) };
  const bytes = await shrink({ file, ...size, type, quality });
  const name = type === file.type ? file.name : file.name.replace(/(\.\w+)?$/, '.jpg');
  return new File([bytes], name, { type });
}

/**
 * One file after another: a dozen large photos at once would not fit into a phone's memory. Those beyond `most` stay as
 * they are, which spares the user the wait.
 */
async function asWanted(
  files: File[],
  smaller: Smaller | undefined,
  most = Infinity,
): Promise<PickedFile[]> {
  const picked: PickedFile[] = [];
  for (const file of files) {
    const isDrawn = /^image\/(?!gif)/.test(file.type) && picked.length < most;
    picked.push(toFile(smaller && isDrawn ? await withinBounds(file, smaller) : file));
  }
  return picked;
}

/** Pictures and videos out of the album; none when the user gives up. */
export async function pickFromAlbum({ kinds, most, smaller }: AlbumChoice): Promise<PickedFile[]> {
  const chosen = await ask({ accept: kinds.map((kind) => `${kind}/*`).join(), most });
  return asWanted(chosen, smaller, most);
}

/** A new picture or video. The browser asks for the camera itself, and the system's camera app stores what it takes. */
export async function takeWithCamera(
  kind: MediaKind,
  { smaller }: CameraChoice = {},
): Promise<PickedFile[] | 'refused'> {
  return asWanted(await ask({ accept: `${kind}/*`, most: 1, capture: true }), smaller);
}

/** A page stays open while its camera is, so no photo is left behind. */
export const findLeftPhoto = async (
  _since: number,
  _smaller: Smaller,
): Promise<PickedFile | undefined> => undefined;

/** Any files of the device. */
export async function pickDocuments(most?: number): Promise<PickedFile[]> {
  return (await ask({ accept: '', most })).map(toFile);
}

/** Whether a picture can be shown to its end; browsers draw the beginning of a cut-off one. */
export async function isWholePicture(uri: string): Promise<boolean> {
  try {
    const bytes = await (await fetch(uri)).blob();
    // Read beside the page, and thrown away at once.
    (await createImageBitmap(bytes, { resizeWidth: 1, resizeHeight: 1 })).close();
    return true;
  } catch {
    return false;
  }
}
