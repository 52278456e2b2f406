import { useQuery } from '@tanstack/react-query';
import { eligibleAppealsQuery, myAppealsQuery } from '@/foundation/api/appeals';
import { useRefetchOnFocus } from './useRefetchOnFocus';

/** Everything that moderation has to do with me; there only when both parts have been answered. */
export function useViolationRecords() {
  const eligible = useQuery(eligibleAppealsQuery);
  const appeals = useQuery(myAppealsQuery);
  useRefetchOnFocus(eligible);
  useRefetchOnFocus(appeals);
  const error = eligible.error ?? appeals.error;
  const isWhole = eligible.data !== undefined && appeals.data !== undefined;
  // That there was nothing the last time says nothing of today.
  const isTold = isWhole && !(error && eligible.data.length + appeals.data.length === 0);
  return {
    data: isTold ? { eligible: eligible.data, appeals: appeals.data } : undefined,
    error,
    refetch: () => Promise.all([eligible.refetch(), appeals.refetch()]),
  };
}
