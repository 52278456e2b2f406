import { queryOptions, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { withIMAction } from '@/chat/session/imSession';
import { errorText } from '@/foundation/errors/errorText';
import { t as say, useTexts } from '@/foundation/i18n/texts';
import {
  mergePrivacyFromProfileUser,
  applyVornaPrivacyToIM,
} from '@/foundation/people/privacyProfile';
import {
  loadVornaPrivacyFromStorage,
  saveVornaPrivacyToStorage,
} from '@/foundation/people/privacyRecord';
import type { VornaPrivacy } from '@/foundation/people/privacy';
import { queryClient } from '@/foundation/query/queryClient';
import { PostActionSheet, type SheetAction } from '@/foundation/ui/layers/ActionSheet';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { EmptyState, LoadingState } from '@/foundation/ui/page/EmptyState';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import { Page } from '@/foundation/ui/page/Page';

/**
 * What the screen offers: only friends write to each other anyway, and a card of one's own can't be told
 * from other ways yet.
 */
const CHOICES = {
  whoCanMessage: ['friends', 'off'],
  whoCanAddFriend: ['everyone', 'off'],
  friendVerification: ['allow_any', 'need_confirm'],
  whoCanInviteToGroup: ['everyone', 'friends', 'off'],
} as const satisfies { [Field in keyof VornaPrivacy]: readonly VornaPrivacy[Field][] };

type Field = keyof VornaPrivacy;
const FIELDS = Object.keys(CHOICES) as Field[];

/** The published record leads; what this device remembers stands in where nothing is published. */
const ownPrivacyQuery = queryOptions({
  queryKey: ['me', 'privacy'],
  queryFn: async (): Promise<VornaPrivacy> => {
    const stored = await loadVornaPrivacyFromStorage();
    const { data } = await withIMAction({
      actionName: 'load-privacy',
      run: (chat) => chat.getMyProfile(),
    });
    const privacy = mergePrivacyFromProfileUser(stored, data);
    return { ...privacy, whoCanMessage: privacy.whoCanMessage === 'off' ? 'off' : 'friends' };
  },
});

async function publish(before: VornaPrivacy, next: VornaPrivacy): Promise<void> {
  queryClient.setQueryData(ownPrivacyQuery.queryKey, next);
  try {
    const published = await withIMAction({
      actionName: 'save-privacy',
      run: (chat) => applyVornaPrivacyToIM(chat, next),
    });
    const { whoCanAddFriend, friendVerification } = next;
    const isWhole = published === 'all';
    if (!isWhole) showThemedAlert({ message: say('privacy.friendRulesOnly') });
    // What was not published is not in force, and must not look so later.
    const inForce = isWhole ? next : { ...before, whoCanAddFriend, friendVerification };
    await saveVornaPrivacyToStorage(inForce);
  } catch (error) {
    queryClient.setQueryData(ownPrivacyQuery.queryKey, before);
    showThemedAlert({ message: errorText(error, 'privacy.saveFailed') });
  }
  await queryClient.invalidateQueries({ queryKey: ownPrivacyQuery.queryKey });
}

export function PrivacySettingsScreen() {
  const t = useTexts();
  const privacy = useQuery(ownPrivacyQuery);
  const [open, setOpen] = useState<Field | null>(null);
  if (!privacy.data) {
    return (
      <Page title={t('privacy.title')}>
        {privacy.isError ? (
          <EmptyState
            icon="cloud-offline-outline"
            title={errorText(privacy.error, 'loading.pageError')}
            action={{ label: t('loading.retry'), onPress: () => void privacy.refetch() }}
          />
        ) : (
          <LoadingState />
        )}
      </Page>
    );
  }
  const chosen = privacy.data;
  const label = (field: Field, value: string) => t(`privacy.${field}.${value}` as LabelKey);
  const actions = (field: Field): SheetAction[] =>
    CHOICES[field].map((value) => ({
      key: value,
      label: label(field, value),
      isChosen: value === chosen[field],
      onPress: () => void publish(chosen, { ...chosen, [field]: value }),
    }));
  return (
    <Page title={t('privacy.title')}>
      <ListGroup>
        {FIELDS.map((field) => (
          <ListRow
            key={field}
            title={t(`privacy.${field}.title`)}
            value={label(field, chosen[field])}
            chevron
            onPress={() => setOpen(field)}
          />
        ))}
      </ListGroup>
      <PostActionSheet
        visible={open !== null}
        title={open ? t(`privacy.${open}.title`) : undefined}
        cancelLabel={t('common.cancel')}
        actions={open ? actions(open) : []}
        onClose={() => setOpen(null)}
      />
    </Page>
  );
}

type LabelKey = {
  [F in Field]: `privacy.${F}.${VornaPrivacy[F]}`;
}[Field];
