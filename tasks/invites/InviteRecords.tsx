import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { TaskCenterInviteRelation } from '@/foundation/api/taskCenter/invites';
import { userProfileQuery } from '@/foundation/api/userProfile';
import { useStore } from '@/foundation/flow/store';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { timeZone } from '@/foundation/time/present';
import { Button } from '@/foundation/ui/Button';
import { Icon } from '@/foundation/ui/Icon';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import { SystemImAvatar } from '@/foundation/ui/people/Avatar';
import { SectionHeader } from '@/tasks/parts/SectionHeader';
import { formatTaskCenterDateTime } from '@/tasks/parts/times';

const SHOWN_AT_FIRST = 3;
/** Further friends are shown by their ids only. */
const MOST_NAMED = 20;

/** The friends who have joined by the user's invitation, and their progress. */
export function InviteRecords({ relations }: { relations: readonly TaskCenterInviteRelation[] }) {
  const t = useTexts();
  const common = commonStylesFor(useAppTheme().theme);
  const [areAllShown, setAllShown] = useState(false);
  const shown = areAllShown ? relations : relations.slice(0, SHOWN_AT_FIRST);
  return (
    <View style={styles.section}>
      <SectionHeader title={t('taskCenter.invite.recordsTitle')} />
      <ListGroup>
        {shown.map((relation, at) => (
          <InviteeRow key={relation.inviteeId} relation={relation} isNamed={at < MOST_NAMED} />
        ))}
        {relations.length === 0 && (
          <Text style={[common.subText, styles.empty]}>{t('taskCenter.invite.empty')}</Text>
        )}
      </ListGroup>
      {relations.length > SHOWN_AT_FIRST && (
        <Button
          kind="tonal"
          label={
            areAllShown
              ? t('taskCenter.invite.collapseRecords')
              : t('taskCenter.invite.viewAllRecords', { count: relations.length })
          }
          onPress={() => setAllShown(!areAllShown)}
        />
      )}
    </View>
  );
}

function InviteeRow({
  relation,
  isNamed,
}: {
  relation: TaskCenterInviteRelation;
  isNamed: boolean;
}) {
  const t = useTexts();
  const zone = useStore(timeZone);
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const { inviteeId, registeredAt, status } = relation;
  const { data: person, isError } = useQuery({ ...userProfileQuery(inviteeId), enabled: isNamed });
  const unnamed = isError ? inviteeId.slice(0, 8) : inviteeId;
  const name = person?.name?.trim() || person?.vornaId || unnamed;
  return (
    <ListRow
      left={<SystemImAvatar uri={person?.profileImage ?? undefined} name={name} size={36} />}
      title={name}
      subtitle={t('taskCenter.invite.joinedAt', {
        // The line may break before the hour, not within the day.
        time: formatTaskCenterDateTime(registeredAt, zone).replaceAll('-', '-\u2060'),
      })}
      right={
        status === 'effective' ? (
          <View aria-label={t('taskCenter.invite.effectiveInvites')} role="img">
            <Icon name="checkmark-circle" size={22} color={theme.v9.brandDeep} />
          </View>
        ) : (
          <Text style={common.subText}>
            {t(
              status === 'invalid'
                ? 'taskCenter.invite.status.invalid'
                : 'taskCenter.invite.status.registered',
            )}
          </Text>
        )
      }
    />
  );
}

const styles = StyleSheet.create({
  section: { gap: 8 },
  empty: { padding: 24, textAlign: 'center' },
});
