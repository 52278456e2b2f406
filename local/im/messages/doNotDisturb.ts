import type { ReceiveOption } from '@/platform/im/constants';
import type { ServiceEvent } from '@/platform/im/protocol';
import type { ServiceContext } from '@/local/im/serviceContext';
import type { Profiles } from '@/local/im/people/profiles';

/** The events since a revision; undefined when they are too many, and the phone reads everything anew. */
export type MissedSince = (user: string, known: number) => ServiceEvent[] | undefined;

/** The setting to receive no messages: they are held back until the user turns it off. */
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
        if (missed) connections.sendEvents(user, missed);
        else connections.restart(user);
      });
    },

    /** The missed events that a returning phone gets: no messages while its user receives nothing. */
    allowed: (user: string, missed: ServiceEvent[] | undefined) =>
      profiles.receivesNothing(user)
        ? missed?.filter(({ type }) => type !== 'messages' && type !== 'conversations')
        : missed,
    isHeld: profiles.receivesNothing,
  };
}
export type DoNotDisturb = ReturnType<typeof createDoNotDisturb>;
