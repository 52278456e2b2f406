export interface StageCandidate {
  /** The person's id. */
  key: string;
  isLocal: boolean;
}

export interface StagePlaces<Entry extends StageCandidate> {
  /** The large picture; undefined while no camera is on. */
  main: Entry | undefined;
  /** Small ones above it, which can change places with it. */
  strip: readonly Entry[];
  /** The user has chosen the large picture with a tap. */
  isChosen: boolean;
}

/**
 * Chooses the large picture of a live: the one that was tapped, else the user's own on stage, else the first of the
 * others.
 */
export function stagePlaces<Entry extends StageCandidate>(
  entries: readonly Entry[],
  { preferLocalAsMain, chosen }: { preferLocalAsMain: boolean; chosen: string | null },
): StagePlaces<Entry> {
  const local = entries.find(({ isLocal }) => isLocal);
  const remote = entries.find(({ isLocal }) => !isLocal);
  const picked = entries.find(({ key }) => key === chosen);
  const main = picked ?? (preferLocalAsMain ? (local ?? remote) : (remote ?? local));
  return { main, strip: entries.filter((entry) => entry !== main), isChosen: !!picked };
}
