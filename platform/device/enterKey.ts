/** Dialogs on phones are answered by touch. */
export function useEnterKey(_onEnter: () => void): void {}
