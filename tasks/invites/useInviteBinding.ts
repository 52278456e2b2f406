import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { refreshTaskCenter } from '@/foundation/api/taskCenter/taskCalls';
import { useAuth } from '@/foundation/session/AuthProvider';
import { toastFailure } from '@/foundation/ui/attempt';
import { useAction } from '@/foundation/ui/useAction';
import { bindInviteWithToast, resolveInviteBindErrorText } from './bindInvite';
import {
  inviteUserKey,
  markInviteBindPromptDone,
  readInviteBindPromptState,
} from './inviteBinding';

/** Opens the prompt for a friend's invite code, and tells whether a code is bound. */
export function useInviteBinding() {
  const userKey = inviteUserKey(useAuth().auth);
  const [isOpen, setOpen] = useState(false);
  const client = useQueryClient();
  const queryKey = ['invite prompt', userKey];
  const { data: state } = useQuery({
    queryKey,
    queryFn: () => readInviteBindPromptState(userKey),
    staleTime: 0,
  });
  const binding = useAction(async (text: string) => {
    if ((await bindInviteWithToast(text.toUpperCase())) === 'refused') return;
    await markInviteBindPromptDone(userKey);
    setOpen(false);
    await client.invalidateQueries({ queryKey });
    await refreshTaskCenter();
  }, toastFailure(resolveInviteBindErrorText));
  // Until the record is read, the prompt can't be opened.
  const isBound = state === undefined || state === 'done';
  return {
    isBound,
    openInvitePrompt: () => setOpen(!isBound),
    prompt: {
      visible: isOpen,
      initialCode: '',
      submitting: binding.isRunning,
      onSubmit: (code: string) => void binding.run(code),
      onSkip: () => setOpen(false),
    },
  };
}
