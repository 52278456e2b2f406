import { useEffect, useEffectEvent } from 'react';
import { useCoGuestState } from '@/live/seated/stores/coGuestState';
import { useCoHostState } from '@/live/seated/stores/coHostState';

/**
 * Rejects requests for seats while an invitation between two hosts is open: both would need the same place in the
 * picture.
 */
export function useRejectApplicantsWhileInviting(liveID: string, isAsked = false): void {
  const { applicants, rejectApplication } = useCoGuestState(liveID);
  const { invitees } = useCoHostState(liveID);
  const isAsking = isAsked || invitees.length > 0;
  const refuse = useEffectEvent(() => {
    for (const { userID } of applicants) void rejectApplication({ liveID, userID });
  });
  useEffect(() => {
    if (isAsking) refuse();
  }, [isAsking, applicants]);
}
