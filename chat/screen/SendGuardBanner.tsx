import { StyleSheet, Text, View } from 'react-native';
import { useChatContext } from '@/chat/core/ChatContext';
import { useGroupEnding } from '@/chat/notices/groupEndings';
import { chatSendGuardNotice, type ChatSendBlockReason } from '@/chat/sending/sendGuardNotice';
import { useStore } from '@/foundation/flow/store';
import { useTexts, type TextKey } from '@/foundation/i18n/texts';
import { onShowUserInfo } from '@/foundation/people/profileLayer';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { Icon } from '@/foundation/ui/Icon';
import { Tappable } from '@/foundation/ui/Tappable';
import { DELETED_ACCOUNT } from '@/platform/im/constants';
import { peerOf } from '@/platform/im/conversationIds';

const TEXTS: Partial<Record<ChatSendBlockReason, TextKey>> = {
  'not-friend': 'chat.blockedNotFriend',
  'friend-check-failed': 'chat.blockedFriendCheck',
  'not-in-group': 'chat.blockedNotInGroup',
  'group-check-failed': 'chat.blockedGroupCheck',
};

/** A banner above the messages: why nothing can be sent here, and what to do about it. */
export function SendGuardBanner({ conversationID }: { conversationID: string }) {
  const notice = useStore(chatSendGuardNotice);
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const isGone = useChatContext(
    (chat) => chat.currentConversation?.userProfile?.nick === DELETED_ACCOUNT,
  );
  const ending = useGroupEnding(conversationID);
  const key = notice?.conversationID === conversationID && TEXTS[notice.reason];
  // For a group that has ended, the text in the composer's place says so.
  if (!key || ending) return null;
  const isStranger = notice.reason === 'not-friend';
  return (
    <View
      role="alert"
      style={[styles.bar, { backgroundColor: v9.redpacketBg, borderColor: v9.dangerBorder }]}
    >
      <Icon name="alert-circle-outline" size={18} color={v9.dangerText} />
      <Text style={[styles.text, { color: v9.dangerText }]}>
        {t(isStranger && isGone ? 'userProfile.accountNotFound' : (key as 'chat.blockedNotFriend'))}
      </Text>
      {isStranger && !isGone && <AddFriend peer={peerOf(conversationID)} />}
    </View>
  );
}

/** Opens the person's profile card, which sends the friend request. */
function AddFriend({ peer }: { peer: string }) {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const show = () =>
    onShowUserInfo({ userID: peer, addFriendEntry: 'other', chatProfileCard: true });
  return (
    <Tappable onPress={show}>
      <Text style={[styles.action, { color: v9.brandDeep }]}>{t('userProfile.addFriend')}</Text>
    </Tappable>
  );
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    minHeight: 44,
    paddingHorizontal: 14,
    paddingVertical: 8,
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
  text: { flex: 1, ...typography.small },
  action: { fontSize: typography.base.fontSize, fontWeight: '600' },
});
