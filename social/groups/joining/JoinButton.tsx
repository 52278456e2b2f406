import { useEffect, useState } from 'react';
import { listenToChat } from '@/foundation/chat/chatClient';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { Button } from '@/foundation/ui/Button';
import { EVENT } from '@/platform/im/constants';
import type { FoundGroup } from '@/foundation/api/foundGroups';
import { joinGroup, type JoinOutcome } from './joinGroup';

interface JoinButtonProps {
  group: FoundGroup;
  isSmall?: boolean;
  onJoined?(): void;
}

const LABELS = {
  waiting: 'searchJoinGroup.waiting',
  closed: 'searchJoinGroup.joinDisabled',
  joined: 'searchJoinGroup.open',
  failed: 'searchJoinGroup.join',
} as const;

/** An approved request shows as a new group in the user's list. */
const onJoinApproved = (wanted: string, tell: () => void): (() => void) =>
  listenToChat({
    [EVENT.GROUP_LIST_UPDATED]({ data }) {
      if (data.some(({ groupID }) => groupID === wanted)) tell();
    },
  });

export function JoinButton({ group, isSmall, onJoined }: JoinButtonProps) {
  const t = useTexts();
  const common = commonStylesFor(useAppTheme().theme);
  const [isJoining, setJoining] = useState(false);
  const [outcome, setOutcome] = useState<JoinOutcome | undefined>(
    group.isClosed ? 'closed' : undefined,
  );
  const isWaiting = outcome === 'waiting';
  useEffect(() => {
    if (isWaiting) return onJoinApproved(group.id, () => setOutcome('joined'));
  }, [isWaiting, group.id]);
  const isClosed = outcome === 'closed';
  const join = async () => {
    if (isClosed) return showThemedAlert({ message: t('searchJoinGroup.groupDisableJoin') });
    setJoining(true);
    setOutcome(await joinGroup(group.id, onJoined));
    setJoining(false);
  };
  return (
    <Button
      kind={isSmall ? 'small' : 'primary'}
      block={!isSmall}
      label={t(outcome ? LABELS[outcome] : 'searchJoinGroup.join')}
      disabled={isWaiting}
      loading={isJoining}
      onPress={() => void join()}
      // It still says why.
      style={isClosed && common.btnDisabled}
    />
  );
}
