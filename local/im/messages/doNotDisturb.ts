import type { ReceiveOption } from '@/platform/im/constants';
import type { ServiceEvent } from '@/platform/im/protocol';
import type { ServiceContext } from '@/local/im/serviceContext';
import type { Profiles } from '@/local/im/people/profiles';

/** Undefined when it is too much to tell. */
export type MissedSince = (user: string, known: number) => ServiceEvent[] | undefined;

/** Lets people receive nothing for a while. What others write waits, and comes when they want it again. */
export function createDoNotDisturb(
  { journal, connections }: ServiceContext,
  profiles: Profiles,
  missedSince: MissedSince,
) {
  return {
    choose(user: string, option: ReceiveOption) {
      profiles.setReceiveOption(user, option);
      journal.afterwards(() => {
        const since = connections.heldSince(user);
        if (profiles.receivesNothing(user))
          return connections.hold(user, since ?? journal.revision());
        if (since === undefined) return;
        const missed = missedSince(user, since);
        connections.hold(user, undefined);
        // A phone that comes back is told to read everything anew where it has missed too much.
        if (missed) connections.tellAll(user, missed);
        else connections.restart(user);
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
export type DoNotDisturb = ReturnType<typeof createDoNotDisturb>;
