import type { PickedFile } from './pickers.types';

/** Calls `listener` for files that are dropped on the window or pasted into it. Returns a function that stops it. */
export type GivenFiles = (listener: (files: PickedFile[]) => void) => () => void;
