/** Tells an operation whether it is still the newest one: only the newest answer counts. */
export interface LatestOnly {
  /** Starts a new operation and makes all earlier ones stale. */
  begin(): () => boolean;
  /** Makes every running operation stale, as when its screen leaves. */
  cancel(): void;
}

export function latestOnly(): LatestOnly {
  let newest = 0;
  return {
    begin() {
      const own = ++newest;
      return () => own === newest;
    },
    cancel: () => void newest++,
  };
}
