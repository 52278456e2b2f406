import type { GivenFiles } from './givenFiles.types';

/** On a phone files come through its pickers. */
export const onFilesGiven: GivenFiles = () => () => {};
