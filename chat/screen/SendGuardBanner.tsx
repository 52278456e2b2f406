import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import {
  chatSendGuardNotice,
  clearChatSendGuardNotice,
  type ChatSendBlockReason,
} from '@/chat/sending/sendGuardNotice';
import { addImFriend, type FriendRequestOutcome } from '@/foundation/api/groups';
import { useStore } from '@/foundation/flow/store';
import { useTexts, type TextKey } from '@/foundation/i18n/texts';
import { useAuth } from '@/foundation/session/AuthProvider';
import { useAppTheme } from '@/foundation/theme/theme';
import { Icon } from '@/foundation/ui/Icon';
import { Tappable } from '@/foundation/ui/Tappable';
import { showToast } from '@/foundation/ui/toasts';
import { TYPES } from '@/platform/im/constants';

const TEXTS: Partial<Record<ChatSendBlockReason, TextKey>> = {
  'not-friend': 'chat.blockedNotFriend',
  'friend-check-failed': 'chat.blockedFriendCheck',
  'not-in-group': 'chat.blockedNotInGroup',
  'group-check-failed': 'chat.blockedGroupCheck',
};

const OUTCOMES = {
  friends: { type: 'success', text1: 'userProfile.nowFriends' },
  requested: { type: 'success', text1: 'userProfile.addFriendSent' },
  refused: { type: 'error', text1: 'userProfile.addFriendBlockedByPeer' },
  failed: { type: 'error', text1: 'userProfile.addFriendFailed' },
} as const satisfies Record<FriendRequestOutcome, object>;

/** Says above the messages why nothing can be sent here, and what to do about it. */
export function SendGuardBanner({ conversationID }: { conversationID: string }) {
  const notice = useStore(chatSendGuardNotice);
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const key = notice?.conversationID === conversationID && TEXTS[notice.reason];
  if (!key) return null;
  return (
    <View
      role="alert"
      style={[styles.bar, { backgroundColor: v9.redpacketBg, borderColor: v9.dangerBorder }]}
    >
      <Icon name="alert-circle-outline" size={18} color={v9.dangerText} />
      <Text style={[styles.text, { color: v9.dangerText }]}>
        {t(key as 'chat.blockedNotFriend')}
      </Text>
      {notice.reason === 'not-friend' && <AddFriend peer={conversationID.replace(/^C2C/, '')} />}
    </View>
  );
}

function AddFriend({ peer }: { peer: string }) {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const { auth } = useAuth();
  const [isSending, setSending] = useState(false);
  const [isRequested, setRequested] = useState(false);
  const add = async () => {
    if (!auth) return;
    setSending(true);
    const request = { friendUserId: peer, source: 'AddSource_Type_RN', remark: '', addWording: '' };
    const outcome = await addImFriend(auth.accessToken, request).catch((error: unknown) => {
      console.warn('[chat] friend request not sent', error);
      return 'failed' as const;
    });
    setSending(false);
    setRequested(outcome === 'requested');
    if (outcome === 'friends') clearChatSendGuardNotice(`${TYPES.CONV_C2C}${peer}`);
    showToast({ ...OUTCOMES[outcome], text1: t(OUTCOMES[outcome].text1) });
  };
  return (
    <Tappable hitSlop={12} disabled={isSending || isRequested} onPress={() => void add()}>
      <Text style={[styles.action, { color: isSending || isRequested ? v9.textSub : v9.brand }]}>
        {t(isRequested ? 'userProfile.addFriendSent' : 'userProfile.addFriend')}
      </Text>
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
  text: { flex: 1, fontSize: 13, lineHeight: 18 },
  action: { fontSize: 14, fontWeight: '600' },
});
