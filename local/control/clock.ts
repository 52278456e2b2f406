const realNow = Date.now.bind(Date);

/** Moves the clock of all services of this process; 0 sets it right again. */
export function setClockAhead(aheadMs: number): void {
  Date.now = aheadMs === 0 ? realNow : () => realNow() + aheadMs;
}
