/**
 * The milliseconds that something takes. A busy machine may be quick at one of several tries only:
 * `await expect.poll(() => timeOf(work)).toBeLessThan(60)`.
 */
export async function timeOf(work: () => unknown): Promise<number> {
  const begun = performance.now();
  await work();
  return performance.now() - begun;
}
