export const AI_CHAT_MAX_ATTACHMENTS = 5;
export const AI_CHAT_MAX_ATTACHMENT_BYTES = 10 * 1024 * 1024;
/** The size limit of pictures from the album: larger than models need. */
export const AI_CHAT_IMAGE = { edge: 2048, quality: 0.8 };

const TYPES: Record<string, string> = {
  png: 'image/png',
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  pdf: 'application/pdf',
  md: 'text/markdown',
  markdown: 'text/markdown',
  txt: 'text/plain',
};
const ALLOWED = new Set([
  ...Object.values(TYPES),
  ...['image/jpg', 'text/x-markdown', 'application/x-markdown'],
]);

const endingOf = (name: string) =>
  name.includes('.') ? name.slice(name.lastIndexOf('.') + 1).toLowerCase() : '';

export function guessAiChatContentType(name: string, type = ''): string {
  const given = type.trim().toLowerCase();
  if (given === 'image/jpg') return 'image/jpeg';
  if (given && given !== 'application/octet-stream') return given;
  return TYPES[endingOf(name)] ?? 'application/octet-stream';
}

const isAllowedAiChatAttachment = ({ name, type }: { name: string; type: string }): boolean =>
  ALLOWED.has(type.trim().toLowerCase()) || endingOf(name) in TYPES;

export function decodeAiChatAttachmentName(name: string): string {
  const plain = name.trim() || 'attachment';
  try {
    return decodeURIComponent(plain);
  } catch {
    return plain;
  }
}

/** The file name without a short extension. */
export function aiChatAttachmentTitle(name: string): string {
  const plain = name.trim() || 'attachment';
  const dot = plain.lastIndexOf('.');
  return dot > 0 && plain.length - dot - 1 <= 4 ? plain.slice(0, dot) : plain;
}

export type AttachmentBadgeLabel = 'PDF' | 'MD' | 'TXT' | 'IMG' | 'FILE';

export function aiChatAttachmentBadge(file: {
  name: string;
  contentType: string;
}): AttachmentBadgeLabel {
  const type = file.contentType.toLowerCase();
  const ending = endingOf(file.name);
  if (type.includes('pdf') || ending === 'pdf') return 'PDF';
  if (type.includes('markdown') || ending === 'md' || ending === 'markdown') return 'MD';
  if (type.includes('text') || ending === 'txt') return 'TXT';
  return type.startsWith('image/') ? 'IMG' : 'FILE';
}

export interface CheckedFile {
  uri: string;
  name: string;
  type: string;
  size: number;
}

export interface ValidatedFiles {
  accepted: CheckedFile[];
  /** The notices for the user, in this order. */
  notices: ('limit' | 'unsupported' | 'tooLarge')[];
}

interface Picked {
  uri: string;
  fileName: string;
  type: string;
  fileSize: number;
}

/** Which of the chosen files may come along, while there is room. */
export function validatePickedFiles(files: readonly Picked[], room: number): ValidatedFiles {
  const accepted: CheckedFile[] = [];
  const found = new Set<ValidatedFiles['notices'][number]>();
  for (const { uri, fileName, type: given, fileSize: size } of files) {
    if (accepted.length >= room) {
      found.add('limit');
      break;
    }
    const name = decodeAiChatAttachmentName(fileName);
    const type = guessAiChatContentType(name, given);
    if (!uri.trim()) continue;
    if (!isAllowedAiChatAttachment({ name, type })) found.add('unsupported');
    else if (size > AI_CHAT_MAX_ATTACHMENT_BYTES) found.add('tooLarge');
    else accepted.push({ uri: uri.trim(), name, type, size });
  }
  const notices = (['limit', 'unsupported', 'tooLarge'] as const).filter((one) => found.has(one));
  return { accepted, notices };
}
