import { useEffect, useState } from 'react';
import { refreshTaskCenter } from '@/foundation/api/taskCenter/taskCalls';
import { authorizeTaskCenterX } from '@/foundation/api/taskCenter/xAccount';
import { apiError } from '@/foundation/api/apiError';
import { phraseText, t } from '@/foundation/i18n/texts';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { useAction } from '@/foundation/ui/useAction';
import { openComingLink } from '@/platform/device/openLink';
import { awaitXBinding } from './awaitXBinding';

type Stage = 'closed' | 'open' | 'waiting';

async function openXAuthorization(): Promise<true> {
  const page = authorizeTaskCenterX().then(({ authorizeUrl }) => authorizeUrl);
  if (!(await openComingLink(page))) throw apiError(-1, 'assets.loadFailed');
  return true;
}

/** The state of binding an X account, for the sheet that leads there. */
export function useXBinding() {
  const [stage, setStage] = useState<Stage>('closed');
  const going = useAction(openXAuthorization, 'assets.loadFailed');

  useEffect(() => {
    if (stage !== 'waiting') return undefined;
    return awaitXBinding((outcome) => {
      if (!outcome.isBound) {
        setStage('open');
        return showToast({ type: 'error', text1: phraseText(outcome.why) });
      }
      setStage('closed');
      showToast({ type: 'success', text1: t('taskCenter.newbie.xBindSuccess') });
      void refreshTaskCenter();
    });
  }, [stage]);

  const connect = async () => {
    if (stage === 'open' && (await going.run())) {
      // Unless the user has closed the sheet meanwhile.
      setStage((current) => (current === 'open' ? 'waiting' : current));
    }
  };
  return {
    visible: stage !== 'closed',
    isWaiting: stage === 'waiting' || going.isRunning,
    openXBind: () => setStage('open'),
    closeXBind: () => setStage('closed'),
    connect: () => void connect(),
  };
}
