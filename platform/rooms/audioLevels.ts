import { LocalAudioTrack, RemoteAudioTrack, Track, type Room } from 'livekit-client';

/** Local and remote statistics have the level under the same name, from 0 to 1. */
function levelIn(report: RTCStatsReport | undefined): number {
  let highest = 0;
  report?.forEach(({ audioLevel }: { audioLevel?: unknown }) => {
    if (typeof audioLevel === 'number') highest = Math.max(highest, audioLevel);
  });
  return highest;
}

/** How loud everybody is at this moment, ourselves included, by their ids. */
export async function audioLevelsIn(room: Room): Promise<ReadonlyMap<string, number>> {
  const people = [room.localParticipant, ...room.remoteParticipants.values()];
  const levels = await Promise.all(
    people.map(async (person): Promise<[string, number]> => {
      const sound = person.getTrackPublication(Track.Source.Microphone);
      const track = sound?.track;
      const isHeard = track instanceof LocalAudioTrack || track instanceof RemoteAudioTrack;
      const report = isHeard && !sound?.isMuted ? await track.getRTCStatsReport() : undefined;
      return [person.identity, levelIn(report)];
    }),
  );
  return new Map(levels);
}
