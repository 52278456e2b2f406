import type { ReceiveOption } from '@/platform/im/constants';
import type { ServiceEvent } from '@/platform/im/protocol';
import type { Ground } from '@/local/im/ground';
import type { Profiles } from '@/local/im/people/profiles';

/** Undefined when it is too much to tell. */
export type MissedSince = (user: string, known: number) => ServiceEvent[] | undefined;

/** Lets people receive nothing for a while. What others write waits, and comes when they want it again. */
export function createReceiving(
  { journal, lines }: Ground,
  profiles: Profiles,
  missedSince: MissedSince,
) {
  return {
    choose(user: string, option: ReceiveOption) {
      profiles.setReceiveOption(user, option);
      journal.afterwards(() => {
        const since = lines.heldSince(user);
        if (profiles.receivesNothing(user)) return lines.hold(user, since ?? journal.revision());
        if (since === undefined) return;
        const missed = missedSince(user, since);
        lines.hold(user, undefined);
        // A phone that comes back is told to read everything anew where it has missed too much.
        if (missed) lines.tellAll(user, missed);
        else lines.restart(user);
      });
    },

    /** What a phone that has come back may hear now. */
    allowed: (user: string, missed: ServiceEvent[] | undefined) =>
      profiles.receivesNothing(user)
        ? missed?.filter(({ type }) => type !== 'messages' && type !== 'conversations')
        : missed,
    isHeld: profiles.receivesNothing,
  };
}
export type Receiving = ReturnType<typeof createReceiving>;
