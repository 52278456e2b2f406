/** The file extension in lower case, also for addresses. */
function getFileExtension(name: string): string {
  const plain = name.trim().split(/[?#]/, 1)[0] ?? '';
  return plain.includes('.') ? plain.slice(plain.lastIndexOf('.') + 1).toLowerCase() : '';
}

/** The extension of an attachment's name, in which "?" and "#" are ordinary characters. */
export const getAttachmentExtension = (name: string): string =>
  /\.([^.\s]+)$/.exec(name)?.[1]?.toLowerCase() ?? '';

/** How a file is shown in the app; "system" for files that only other apps can open. */
export type ChatFileKind = 'text' | 'csv' | 'pdf' | 'docx' | 'xlsx' | 'image' | 'system';

const KINDS = new Map<string, ChatFileKind>([
  ...['txt', 'text', 'log', 'md', 'json', 'xml'].map((ending) => [ending, 'text'] as const),
  ...['csv', 'pdf', 'docx', 'xlsx'].map((ending) => [ending, ending as ChatFileKind] as const),
  ...['jpg', 'jpeg', 'png', 'gif', 'webp', 'bmp'].map((ending) => [ending, 'image'] as const),
]);

export const getChatFileKind = (name: string): ChatFileKind =>
  KINDS.get(getFileExtension(name)) ?? 'system';

const OFFICE = 'application/vnd.openxmlformats-officedocument';
const OPEN_DOCUMENT = 'application/vnd.oasis.opendocument';

/** MIME types by extension, by which other apps say what they can open. */
const TYPES: Record<string, string> = {
  'image/jpeg': 'jpg jpeg jpe',
  'image/png': 'png',
  'image/gif': 'gif',
  'image/webp': 'webp',
  'image/bmp': 'bmp',
  'image/heic': 'heic',
  'image/heif': 'heif',
  'image/avif': 'avif',
  'image/tiff': 'tif tiff',
  'image/svg+xml': 'svg',
  'image/x-icon': 'ico',
  'video/mp4': 'mp4',
  'video/x-m4v': 'm4v',
  'video/quicktime': 'mov',
  'video/webm': 'webm',
  'video/x-msvideo': 'avi',
  'video/x-matroska': 'mkv',
  'video/3gpp': '3gp',
  'video/3gpp2': '3g2',
  'video/mpeg': 'mpeg mpg',
  'video/mp2t': 'ts',
  'video/x-flv': 'flv',
  'video/x-ms-wmv': 'wmv',
  'audio/mpeg': 'mp3',
  'audio/mp4': 'm4a',
  'audio/aac': 'aac',
  'audio/wav': 'wav',
  'audio/ogg': 'ogg oga',
  'audio/opus': 'opus',
  'audio/flac': 'flac',
  'audio/amr': 'amr',
  'audio/x-ms-wma': 'wma',
  'audio/aiff': 'aif aiff',
  'text/plain': 'txt text log md',
  'text/csv': 'csv',
  'text/html': 'html htm',
  'text/css': 'css',
  'text/javascript': 'js',
  'application/json': 'json',
  'application/xml': 'xml',
  'application/yaml': 'yaml yml',
  'application/rtf': 'rtf',
  'application/pdf': 'pdf',
  'application/epub+zip': 'epub',
  'application/vnd.ms-powerpoint': 'ppt pps',
  [`${OFFICE}.presentationml.presentation`]: 'pptx',
  [`${OFFICE}.presentationml.slideshow`]: 'ppsx',
  'application/msword': 'doc dot',
  [`${OFFICE}.wordprocessingml.document`]: 'docx',
  [`${OFFICE}.wordprocessingml.template`]: 'dotx',
  'application/vnd.ms-excel': 'xls xlt',
  [`${OFFICE}.spreadsheetml.sheet`]: 'xlsx',
  [`${OFFICE}.spreadsheetml.template`]: 'xltx',
  [`${OPEN_DOCUMENT}.text`]: 'odt',
  [`${OPEN_DOCUMENT}.spreadsheet`]: 'ods',
  [`${OPEN_DOCUMENT}.presentation`]: 'odp',
  'application/zip': 'zip',
  'application/vnd.rar': 'rar',
  'application/x-7z-compressed': '7z',
  'application/x-tar': 'tar',
  'application/gzip': 'gz tgz',
  'application/x-bzip2': 'bz2',
  'application/x-xz': 'xz',
  'application/x-iso9660-image': 'iso',
  'application/vnd.android.package-archive': 'apk',
};

const typeByEnding = new Map(
  Object.entries(TYPES).flatMap(([type, endings]) =>
    endings.split(' ').map((ending) => [ending, type] as const),
  ),
);

export const getMimeType = (name: string): string =>
  typeByEnding.get(getFileExtension(name)) ?? 'application/octet-stream';

/** A name that every file system takes. */
export const sanitizeFileName = (name: string): string =>
  name.trim().replace(/[/\\?%*:|"<>]/g, '_') || 'file';
