import { useEffect, useState } from 'react';
import { waitUntil } from '@/foundation/flow/waitUntil';
import { withTimeout } from '@/foundation/flow/withTimeout';
import { t } from '@/foundation/i18n/texts';
import { isFirstPageOpen, onNavigation } from '@/foundation/navigation/whenTabsAreThere';
import { whileOnPage } from '@/foundation/navigation/whileOnPage';
import { shownUserProfile } from '@/foundation/people/profileLayer';
import { useAuth } from '@/foundation/session/AuthProvider';
import { whileNothingOpened } from '@/foundation/ui/layers/openLayers';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { toastFailure } from '@/foundation/ui/attempt';
import { useAction } from '@/foundation/ui/useAction';
import { glanceAtClipboard } from '@/platform/device/glanceAtClipboard';
import { navigateToTaskCenter } from '@/tasks/navigateToTaskCenter';
import { whenArrivedAtTabs } from './whenArrivedAtTabs';
import { bindInviteWithToast, resolveInviteBindErrorText } from './bindInvite';
import { InviteBindPromptModal } from './InviteBindPromptModal';
import {
  clearPendingInviteDeepLink,
  inviteUserKey,
  isInviteCode,
  markInviteBindPromptDone,
  markInviteBindPromptSkipped,
  parseInviteCodeFromClipboardText,
  readInviteBindPromptState,
  readPendingInviteDeepLink,
} from './inviteBinding';
import { bindPendingInviteDeepLink } from './bindInviteLink';

const LINK_TIMEOUT_MS = 15_000;
const LINK_LIFETIME_MS = 60_000;
const NAVIGATION_TIMEOUT_MS = 5_000;

/** The code to suggest in the prompt, or undefined when it shouldn't open. An invite link is used first. */
async function resolveInitialCode(
  userKey: string,
  isWanted: () => boolean,
): Promise<string | undefined> {
  const arrived = whenArrivedAtTabs().then(whileNothingOpened);
  if (await readPendingInviteDeepLink()) {
    await withTimeout(bindPendingInviteDeepLink(), LINK_TIMEOUT_MS).catch(() => undefined);
  }
  const isNothingOpen = await arrived;
  const isFree = () => isFirstPageOpen() && isNothingOpen() && !shownUserProfile();
  // A user who is busy on another page is asked once they are back at any of the tabs.
  await waitUntil(() => !isWanted() || isFree() || undefined, onNavigation);
  const isPending = (await readInviteBindPromptState(userKey)) === 'pending';
  if (!isWanted() || !isPending) return undefined;
  const link = await readPendingInviteDeepLink();
  if (link && Date.now() - link.receivedAt > LINK_LIFETIME_MS) await clearPendingInviteDeepLink();
  return parseInviteCodeFromClipboardText(await glanceAtClipboard()) ?? '';
}

/** Asks new users for the invite code of the friend who invited them. */
export function InviteBindPromptBootstrap() {
  const { auth } = useAuth();
  const [initialCode, setInitialCode] = useState<string>();
  const binding = useAction(bindInviteWithToast, toastFailure(resolveInviteBindErrorText));
  const userKey = inviteUserKey(auth);
  const isNew = auth?.isNewUser === true;

  useEffect(() => {
    if (!isNew || !userKey) return undefined;
    let isWanted = true;
    resolveInitialCode(userKey, () => isWanted).then(
      (code) => isWanted && setInitialCode(code),
      (error: unknown) => console.warn('[invite] prompt not shown', error),
    );
    return () => {
      isWanted = false;
      setInitialCode(undefined);
    };
  }, [isNew, userKey]);

  const submit = async (text: string) => {
    const code = text.toUpperCase();
    if (!isInviteCode(code)) {
      return showToast({ type: 'error', text1: t('taskCenter.invite.bindMissingCode') });
    }
    const isThere = whileOnPage();
    const outcome = await binding.run(code);
    if (!outcome || outcome === 'refused') return;
    await markInviteBindPromptDone(userKey);
    setInitialCode(undefined);
    if (isThere()) void navigateToTaskCenter(NAVIGATION_TIMEOUT_MS);
  };
  const skip = () => {
    void markInviteBindPromptSkipped(userKey);
    setInitialCode(undefined);
  };
  return (
    <InviteBindPromptModal
      visible={initialCode !== undefined}
      initialCode={initialCode ?? ''}
      submitting={binding.isRunning}
      onSubmit={(code) => void submit(code)}
      onSkip={skip}
    />
  );
}
