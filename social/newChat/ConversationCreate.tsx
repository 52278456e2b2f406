import { useState } from 'react';
import { KeyboardAvoidingView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { isPageBuilt } from '@/foundation/navigation/builtPages';
import { navigationRef } from '@/foundation/navigation/navigationRef';
import { useEngineData } from '@/chat/core/engineData';
import { buildChatConversationID } from '@/chat/core/conversationIds';
import { openConversation } from '@/chat/list/conversationActions';
import { useStore } from '@/foundation/flow/store';
import { useTexts, type TextKey } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { AppModal } from '@/foundation/ui/AppModal';
import { showThemedAlert } from '@/foundation/ui/alerts';
import { DialogBackdrop } from '@/foundation/ui/DialogBackdrop';
import { LoadingState } from '@/foundation/ui/EmptyState';
import { Icon } from '@/foundation/ui/Icon';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import { PillTabs } from '@/foundation/ui/PillTabs';
import { runAfterInteractions } from '@/foundation/ui/runAfterInteractions';
import { useAppSafeAreaInsets } from '@/foundation/ui/safeArea';
import { Tappable } from '@/foundation/ui/Tappable';
import type { Person } from '@/foundation/ui/UserRow';
import { StoreName, TYPES } from '@/platform/im/constants';
import { createGroup } from '@/social/groups/createGroup';
import {
  CreateGroupOption,
  GroupTypeIntroduction,
  suggestedGroupName,
  type GroupForm,
} from '@/social/groups/CreateGroupOption';
import { isValidCustomGroupId } from '@/social/groups/groupId';
import { GroupSearchPanel } from '@/social/groups/GroupSearchPanel';
import { isConversationCreateShow } from '@/chat/list/isConversationCreateShow';
import { PeopleList, UserSearch } from './PeopleList';
import { personOf, toggledUser, useUserSearch } from './useUserSearch';

type Step = 'newChat' | 'members' | 'options' | 'type';

const TITLES = {
  newChat: 'Conversation.NEW_CHAT',
  members: 'Conversation.SELECT_MEMBER',
  options: 'Conversation.NEW_GROUP',
  type: 'Conversation.GROUP_TYPE',
} as const satisfies Record<Step, TextKey>;

/** Called after its people until somebody types a name. */
type NewGroup = Omit<GroupForm, 'name'> & Partial<Pick<GroupForm, 'name'>>;

const NEW_GROUP: NewGroup = { groupID: '', type: TYPES.GRP_WORK };

/** The sheet slides away before another screen comes. */
const SHEET_GOES_MS = 280;

/** Starts a chat with somebody, finds a group to join, or makes one. */
export function ConversationCreate() {
  const isShown = useStore(isConversationCreateShow);
  const hide = () => isConversationCreateShow.set(false);
  return (
    <AppModal visible={isShown} onRequestClose={hide}>
      <NewChatSheet onClose={hide} />
      <DialogBackdrop onPress={hide} />
    </AppModal>
  );
}

function NewChatSheet({ onClose }: { onClose(): void }) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const { v9 } = theme;
  const common = commonStylesFor(theme);
  const { height } = useWindowDimensions();
  const { bottom } = useAppSafeAreaInsets();
  const [step, setStep] = useState<Step>('newChat');
  const [tab, setTab] = useState<'contacts' | 'groups'>('contacts');
  const [selected, setSelected] = useState<readonly Person[]>([]);
  const [group, setGroup] = useState(NEW_GROUP);
  const [isBusy, setBusy] = useState(false);
  const me = useEngineData(StoreName.USER, 'userProfile');
  const friends = useEngineData(StoreName.FRIEND, 'friendList').map(({ profile }) =>
    personOf(profile),
  );
  const search = useUserSearch(friends);
  const people = me ? [personOf(me), ...selected] : selected;
  const form: GroupForm = { ...group, name: group.name ?? suggestedGroupName(people) };

  const open = (conversationID: string) => {
    onClose();
    openConversation(conversationID);
  };
  const scan = () => {
    onClose();
    runAfterInteractions(() =>
      setTimeout(() => navigationRef.isReady() && navigationRef.navigate('ScanQR'), SHEET_GOES_MS),
    );
  };
  const toggle = (user: Person) => setSelected((chosen) => toggledUser(chosen, user));
  const beginGroup = () => {
    search.clear();
    setSelected([]);
    setStep('members');
  };
  const toOptions = () => {
    if (selected.length > 0) setStep('options');
  };
  const create = async () => {
    if (!form.name) return showThemedAlert({ title: t('newChat.nameRequired') });
    if (!isValidCustomGroupId(form.groupID)) {
      return showThemedAlert({ title: t('groupCreate.groupIdCharsetHint') });
    }
    setBusy(true);
    const conversationID = await createGroup(form, selected);
    if (conversationID) open(conversationID);
    else onClose();
  };
  const back = {
    newChat: undefined,
    members: () => {
      search.clear();
      setSelected([]);
      setTab('contacts');
      setStep('newChat');
    },
    options: () => setStep('members'),
    type: () => setStep('options'),
  }[step];
  const next = {
    newChat: undefined,
    members: { label: 'Conversation.NEXT' as const, isReady: selected.length > 0, run: toOptions },
    options: {
      label: 'Conversation.CREATE' as const,
      isReady: form.name !== '',
      run: () => void create(),
    },
    type: undefined,
  }[step];

  return (
    <KeyboardAvoidingView behavior="padding" pointerEvents="box-none" style={styles.place}>
      <View
        aria-modal
        style={[
          common.sheet,
          styles.sheet,
          { minHeight: height * 0.52, maxHeight: height * 0.88, paddingBottom: bottom + 12 },
        ]}
      >
        <View style={common.sheetHandle} />
        <View style={styles.header}>
          <Text role="heading" style={[common.headerTitle, styles.title]}>
            {t(TITLES[step])}
          </Text>
          {back && (
            <Tappable onPress={back} disabled={isBusy}>
              <Text style={[styles.action, { color: v9.textSub }]}>{t('Common.CANCEL')}</Text>
            </Tappable>
          )}
          {next && (
            <Tappable
              onPress={next.run}
              disabled={isBusy}
              style={[styles.end, !next.isReady && styles.notReady]}
            >
              <Text
                style={[
                  styles.action,
                  styles.strong,
                  { color: next.isReady ? v9.brand : v9.textSub },
                ]}
              >
                {t(next.label)}
              </Text>
            </Tappable>
          )}
          {step === 'newChat' && isPageBuilt('ScanQR') && (
            <Tappable aria-label={t('newChat.scan')} onPress={scan} style={styles.end}>
              <Icon name="scan-outline" size={22} color={v9.textTitle} />
            </Tappable>
          )}
        </View>

        {isBusy && <LoadingState />}
        {!isBusy && step === 'newChat' && (
          <>
            <PillTabs
              tabs={[
                { key: 'contacts', label: t('newChat.tabContacts') },
                { key: 'groups', label: t('newChat.tabSearchGroup') },
              ]}
              active={tab}
              onChange={setTab}
            />
            {tab === 'groups' ? (
              <GroupSearchPanel onAfterJoin={onClose} />
            ) : (
              <>
                <UserSearch search={search} />
                <ListGroup style={{ backgroundColor: v9.bgPage }}>
                  <ListRow
                    icon="add"
                    title={t('Conversation.NEW_GROUP')}
                    chevron
                    onPress={beginGroup}
                  />
                </ListGroup>
                {(search.isSearched || search.isSearching) && (
                  <PeopleList
                    search={search}
                    onPress={({ userID }) => open(buildChatConversationID(userID, 'c2c'))}
                  />
                )}
              </>
            )}
          </>
        )}
        {!isBusy && step === 'members' && (
          <>
            <UserSearch search={search} />
            <Text style={common.fieldLabel}>{t('Conversation.FREQUENTLY_CONTACTED')}</Text>
            <PeopleList search={search} selected={selected} onPress={toggle} />
          </>
        )}
        {!isBusy && step === 'options' && (
          <CreateGroupOption
            form={form}
            members={selected}
            onChange={(change) => setGroup((current) => ({ ...current, ...change }))}
            onChooseType={() => setStep('type')}
          />
        )}
        {!isBusy && step === 'type' && (
          <GroupTypeIntroduction
            groupType={form.type}
            setGroupType={(type) => {
              setGroup((current) => ({ ...current, type }));
              setStep('options');
            }}
          />
        )}
      </View>
    </KeyboardAvoidingView>
  );
}

const styles = StyleSheet.create({
  place: { flex: 1, justifyContent: 'flex-end' },
  sheet: { paddingHorizontal: 16, gap: 12 },
  header: { height: 40, flexDirection: 'row', alignItems: 'center' },
  title: { position: 'absolute', left: 70, right: 70, textAlign: 'center' },
  action: { fontSize: 16 },
  strong: { fontWeight: '600' },
  end: { marginLeft: 'auto' },
  notReady: { opacity: 0.5 },
});
