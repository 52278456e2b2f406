/*
 * Draws the chat header in one of two forms, chosen by the multi-select store: a count with a way
 * out while messages are picked, otherwise the conversation's name, picture and buttons. The
 * second form reads the chat context value by value and derives from the id whether there is a
 * person to show. Picture, name and settings button then open that person's profile through one
 * helper, while a group's settings button uses the context's own navigation.
 */
import { StyleSheet, Text, View } from 'react-native';
import { exitMessageMultiSelectMode, messageMultiSelect } from '@/chat/actions/multiSelect';
import { composerOf } from '@/chat/composer/composers';
import { useChatContext } from '@/chat/core/ChatContext';
import { useIsChatReady } from '@/foundation/chat/useIsChatReady';
import { useStore } from '@/foundation/flow/store';
import { useTexts } from '@/foundation/i18n/texts';
import { usePageTitle } from '@/foundation/navigation/usePageTitle';
import { onShowUserInfo, type UserProfileTarget } from '@/foundation/people/profileLayer';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { SystemImAvatar } from '@/foundation/ui/people/Avatar';
import { Icon } from '@/foundation/ui/Icon';
import { useAppSafeAreaInsets } from '@/foundation/ui/page/safeArea';
import { isSystemImAccount } from '@/foundation/ui/people/systemAccount';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { Tappable } from '@/foundation/ui/Tappable';
import { isGroupConversation, peerOf } from '@/platform/im/conversationIds';

/** While messages are picked: how many, and the way out. */
function PickingHeader() {
  const t = useTexts();
  const { colors, v9 } = useAppTheme().theme;
  const { top } = useAppSafeAreaInsets();
  // Picks out the number, so the header follows how many are selected and not which ones.
  const count = useStore(messageMultiSelect, ({ selected }) => selected.size);
  // The empty view at the end is as wide as the cancel button, which keeps the title in the middle
  // of the screen.
  return (
    <View
      style={[
        styles.header,
        { paddingTop: top, backgroundColor: colors.bgCanvas, borderBottomColor: v9.divider },
      ]}
    >
      <View style={styles.row}>
        <Tappable onPress={exitMessageMultiSelectMode} style={styles.cancel}>
          <Text {...SNUG_TEXT} style={[styles.cancelText, { color: v9.brandDeep }]}>
            {t('common.cancel')}
          </Text>
        </Tappable>
        <Text role="heading" {...SNUG_TEXT} style={[styles.picked, { color: v9.textTitle }]}>
          {count === 1 ? t('composer.selectedOne') : t('composer.selectedMany', { count })}
        </Text>
        <View style={styles.cancel} />
      </View>
    </View>
  );
}

export function ChatHeaderWithAvatarClick() {
  // The choice is made between two components and not inside one, so each can have its own hooks
  // and those of the other don't run.
  const isPicking = useStore(messageMultiSelect, ({ active }) => active);
  return isPicking ? <PickingHeader /> : <ConversationHeader />;
}

/**
 * Android knows no smallest size: a name that would be shrunk to less than two thirds is cut instead. Han characters
 * take twice the room.
 */
const staysReadable = (name: string) => name.replace(/\p{Script=Han}/gu, 'xx').length <= 32;

/** The chat's name and picture, the back button and the way to its settings. */
function ConversationHeader() {
  // Selected one by one: a new message changes the conversation, but none of these values.
  const id = useChatContext((chat) => chat.currentConversation?.conversationID ?? '');
  // Calls the method inside the selector, so the comparison is between strings and not between
  // conversation objects.
  const name = useChatContext((chat) => chat.currentConversation?.getShowName() ?? '');
  const avatar = useChatContext((chat) => chat.currentConversation?.getAvatar());
  const memberCount = useChatContext(
    (chat) => chat.currentConversation?.groupProfile?.memberCount ?? 0,
  );
  usePageTitle(name);
  const navigateBack = useChatContext((chat) => chat.navigateBack);
  const navigateToChatSetting = useChatContext((chat) => chat.navigateToChatSetting);
  const t = useTexts();
  const { colors, v9 } = useAppTheme().theme;
  const { top } = useAppSafeAreaInsets();
  const isReady = useIsChatReady();
  const isGroup = isGroupConversation(id);
  // Empty for a single chat and for a group whose count is missing or zero.
  const members =
    isGroup && memberCount > 0 ? t('groupSetting.memberCount', { count: memberCount }) : '';
  // The connection notice has precedence: a group of 12 shows its count when ready and the notice
  // until then. A single chat has no second line once it is ready.
  const below = isReady ? members : t('chatList.connecting');
  // Vorna itself has no profile.
  const peer = isGroup || isSystemImAccount(id) ? undefined : peerOf(id);
  // Does nothing without a peer. The given fields are spread last, so a caller can also replace
  // the defaults, such as addFriendEntry.
  const showPeer = (how: Partial<UserProfileTarget>) =>
    peer && onShowUserInfo({ userID: peer, addFriendEntry: 'other', ...how });
  /** With the emoji panel open, back closes the panel first. */
  const back = () => {
    // Read at the moment of the press and not subscribed to, so opening a panel doesn't redraw the
    // header.
    const composer = composerOf(id);
    // The first press closes the panel and stays in the chat; the next one leaves. Other panels
    // don't hold the way back up.
    if (composer.state.get().panel === 'emoji') composer.change({ panel: null });
    else navigateBack?.();
  };
  const showCard = () => showPeer({ chatProfileCard: true });
  // Names of single chats may shrink to fit, up to a weight of 32: 10 Han characters and 12 Latin
  // letters make 20 + 12 = 32 and still shrink, one letter more is cut. Group names keep their
  // size. Without a peer the picture and the name can't be pressed, and outside groups the
  // settings button is missing too.
  return (
    <View
      style={[
        styles.header,
        { paddingTop: top, backgroundColor: colors.bgCanvas, borderBottomColor: v9.divider },
      ]}
    >
      <View style={styles.row}>
        <Tappable aria-label={t('common.back')} onPress={back} style={styles.end}>
          <Icon name="chevron-back" color={colors.textPrimary} />
        </Tappable>
        <Tappable aria-label={t('messageList.viewCard')} disabled={!peer} onPress={showCard}>
          {id !== '' && (
            <SystemImAvatar userId={isGroup ? undefined : id} uri={avatar} name={name} size={34} />
          )}
        </Tappable>
        <View style={styles.titles}>
          <Text
            role="heading"
            {...SNUG_TEXT}
            adjustsFontSizeToFit={!isGroup && staysReadable(name)}
            onPress={peer ? showCard : undefined}
            style={[styles.title, { color: colors.textPrimary }]}
          >
            {name}
          </Text>
          {below !== '' && (
            <Text
              {...SNUG_TEXT}
              style={[styles.below, !isGroup && styles.floating, { color: v9.textSub }]}
            >
              {below}
            </Text>
          )}
        </View>
        {isGroup ? (
          <Tappable
            aria-label={t('ChatSetting.GROUP_DETAILS')}
            onPress={navigateToChatSetting}
            style={styles.end}
          >
            <Icon name="ellipsis-horizontal" color={colors.textPrimary} />
          </Tappable>
        ) : (
          peer && (
            <Tappable
              aria-label={t('chatMore.contactSettings')}
              onPress={() => showPeer({ openContactSettings: true, contactSettingsAsRoot: true })}
              style={styles.end}
            >
              <Icon name="ellipsis-horizontal" color={colors.textPrimary} />
            </Tappable>
          )
        )}
      </View>
    </View>
  );
}

/**
 * In a single chat the second line floats, so it takes no room and the name doesn't jump when the
 * connection notice comes or goes. Its bottom is 4 minus its line height: with 16 that would be
 * -12, so the line hangs 12 below the box of the name and overlaps it by 4. A group's line stays
 * in the normal flow.
 */
const styles = StyleSheet.create({
  header: { borderBottomWidth: StyleSheet.hairlineWidth },
  row: { height: 56, flexDirection: 'row', alignItems: 'center', gap: 10, paddingHorizontal: 4 },
  end: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  titles: { flex: 1 },
  cancel: { width: 64, height: 44, justifyContent: 'center', paddingLeft: 12 },
  cancelText: { ...typography.large },
  picked: { flex: 1, ...typography.large, fontWeight: '600', textAlign: 'center' },
  title: { ...typography.title, fontWeight: '600', textAlign: 'left' },
  below: { ...typography.caption },
  /** A name that stands alone stays in its place. On Android, `top: '100%'` would be the foot of the whole header. */
  floating: { position: 'absolute', bottom: 4 - typography.caption.lineHeight },
});
