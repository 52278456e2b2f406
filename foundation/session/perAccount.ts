import { registerSessionObserver } from './sessionObservers';

interface Presence {
  me: string;
}

let present: Presence | undefined;

registerSessionObserver((session) => {
  const me = session?.im.userId;
  if (me !== present?.me) present = me ? { me } : undefined;
});

/** Who is signed in at this moment, as records and chats name them; undefined when nobody is. */
export const myId = (): string | undefined => present?.me;

/** Tells whether whoever is signed in now still is when it is called: a late answer belongs to nobody else. */
export function whileHere(): () => boolean {
  const own = present;
  return () => own !== undefined && present === own;
}

/**
 * State that ends with its account. It is opened at the first use in a session; whoever comes next gets one of
 * their own. Undefined while nobody is signed in.
 */
export function perAccount<T>(open: (me: string, isHere: () => boolean) => T): () => T | undefined {
  let held: { of: Presence; state: T } | undefined;
  return () => {
    if (present === undefined) held = undefined;
    else if (held?.of !== present) held = { of: present, state: open(present.me, whileHere()) };
    return held?.state;
  };
}
