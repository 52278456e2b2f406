import type { ReactNode } from 'react';
import { ConfirmedEmpty } from './ConfirmedEmpty';

/** Stands in place of an empty list of friends. */
export function NoFriends({ children }: { children: ReactNode }) {
  return <ConfirmedEmpty list="friends">{children}</ConfirmedEmpty>;
}
