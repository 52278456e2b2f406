import { useQuery } from '@tanstack/react-query';
import { eligibleAppealsQuery, myAppealsQuery } from '@/foundation/api/appeals';
import { useReadOnFocus } from './useReadOnFocus';

/** Everything that moderation has to do with me; there only when both parts have been answered. */
export function useRecords() {
  const eligible = useQuery(eligibleAppealsQuery);
  const appeals = useQuery(myAppealsQuery);
  useReadOnFocus(eligible);
  useReadOnFocus(appeals);
  const isWhole = eligible.data !== undefined && appeals.data !== undefined;
  return {
    data: isWhole ? { eligible: eligible.data, appeals: appeals.data } : undefined,
    error: eligible.error ?? appeals.error,
    refetch: () => Promise.all([eligible.refetch(), appeals.refetch()]),
  };
}
