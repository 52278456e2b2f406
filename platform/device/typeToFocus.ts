import type { RefObject } from 'react';
import type { TextInput } from 'react-native';

/** Phones type only into a focused field. */
export function useTypeToFocus(_field: RefObject<TextInput | null>): void {}
