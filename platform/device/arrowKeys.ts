/** Phones have no arrow keys. */
export function useArrowKeys(_onStep: (by: 1 | -1) => void): void {}
