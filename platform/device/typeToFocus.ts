import type { RefObject } from 'react';
import type { TextInput } from 'react-native';

/** A phone's keys belong to a field. */
export function useTypeToFocus(_field: RefObject<TextInput | null>): void {}
