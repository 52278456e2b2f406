export type SaveToAlbum = (uri: string, options: { type: 'photo' | 'video' }) => Promise<void>;
