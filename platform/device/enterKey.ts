/** A phone answers with a finger. */
export function useEnterKey(_onEnter: () => void): void {}
