import { useQuery } from '@tanstack/react-query';
import { eligibleAppealsQuery, myAppealsQuery } from '@/foundation/api/appeals';
import { useRefetchOnFocus } from './useRefetchOnFocus';

/** The user's penalties and appeals; undefined until both are loaded. */
export function useViolationRecords() {
  const eligible = useQuery(eligibleAppealsQuery);
  const appeals = useQuery(myAppealsQuery);
  useRefetchOnFocus(eligible);
  useRefetchOnFocus(appeals);
  const error = eligible.error ?? appeals.error;
  const isWhole = eligible.data !== undefined && appeals.data !== undefined;
  // After an error, an earlier empty answer doesn't prove that there are still none.
  const isTold = isWhole && !(error && eligible.data.length + appeals.data.length === 0);
  return {
    data: isTold ? { eligible: eligible.data, appeals: appeals.data } : undefined,
    error,
    refetch: () => Promise.all([eligible.refetch(), appeals.refetch()]),
  };
}
