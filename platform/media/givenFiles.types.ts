import type { PickedFile } from './pickers.types';

/** Hears of files that are dropped on the window or pasted into it; gives the way to stop. */
export type GivenFiles = (listener: (files: PickedFile[]) => void) => () => void;
