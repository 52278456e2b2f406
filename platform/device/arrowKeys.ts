/** A phone has none. */
export function useArrowKeys(_onStep: (by: 1 | -1) => void): void {}
