import { useEffect, useEffectEvent } from 'react';
import { useCoGuestState } from '@/live/seated/stores/coGuestState';
import { useCoHostState } from '@/live/seated/stores/coHostState';

/**
 * Nobody gets a seat as long as another host is asked, or asks: the two would need the same room in the picture.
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
