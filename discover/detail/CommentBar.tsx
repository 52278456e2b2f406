import type { Ref } from 'react';
import { ActivityIndicator, StyleSheet, Text, TextInput, View } from 'react-native';
import { MAX_COMMENT_LENGTH } from '@/discover/posts/PostInteractionSheet';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { fixedColors, typography } from '@/foundation/theme/tokens';
import { Icon } from '@/foundation/ui/Icon';
import { useAppSafeAreaInsets } from '@/foundation/ui/page/safeArea';
import { SystemImAvatar } from '@/foundation/ui/people/Avatar';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { Tappable } from '@/foundation/ui/Tappable';
import { commentAuthorName } from './CommentThreadView';
import type { CommentReplyTarget } from './commentThreads';

interface CommentBarProps {
  ref: Ref<TextInput>;
  draft: string;
  target: CommentReplyTarget | undefined;
  isSending: boolean;
  onChange(draft: string): void;
  onCancelReply(): void;
  onSend(): void;
}

/** The field for a comment on the post, or for an answer to another comment. */
export function CommentBar(props: CommentBarProps) {
  const { ref, draft, target, isSending, onChange, onCancelReply, onSend } = props;
  const t = useTexts();
  const { theme } = useAppTheme();
  const { v9 } = theme;
  const common = commonStylesFor(theme);
  const { bottom } = useAppSafeAreaInsets();
  const canSend = draft.trim() !== '' && !isSending;
  const name = target && commentAuthorName(target.comment);
  const hint = name ? t('discover.replyTo', { name }) : t('discover.writeReply');
  return (
    <View
      style={[
        styles.bar,
        { backgroundColor: v9.bgCard, borderColor: v9.divider, paddingBottom: Math.max(8, bottom) },
      ]}
    >
      {target && name && (
        <View style={[styles.target, { backgroundColor: v9.bgField }]}>
          <SystemImAvatar
            uri={target.comment.author?.profileImage ?? undefined}
            name={name}
            size={24}
          />
          <View style={styles.fill}>
            <Text numberOfLines={1} style={common.subText}>
              {t('discover.commentOf', { name })}
            </Text>
            <Text numberOfLines={1} style={common.rowValue}>
              {target.comment.body}
            </Text>
          </View>
          <Tappable
            aria-label={t('discover.cancelReply')}
            onPress={onCancelReply}
            style={styles.cancel}
          >
            <Icon name="close" size={18} color={v9.textSub} />
          </Tappable>
        </View>
      )}
      <View style={styles.row}>
        <TextInput
          ref={ref}
          aria-label={hint}
          maxLength={MAX_COMMENT_LENGTH}
          placeholder={hint}
          placeholderTextColor={v9.textSub}
          returnKeyType="send"
          submitBehavior="submit"
          value={draft}
          onChangeText={onChange}
          onSubmitEditing={() => canSend && onSend()}
          style={[common.inputField, styles.fill, styles.field]}
        />
        <Tappable
          aria-label={t('discover.sendComment')}
          aria-busy={isSending}
          disabled={!canSend}
          onPress={onSend}
          style={[
            styles.send,
            { backgroundColor: v9.brand },
            !canSend && !isSending && common.btnDisabled,
          ]}
        >
          {isSending ? (
            <ActivityIndicator size="small" color={fixedColors.white} />
          ) : (
            <Text {...SNUG_TEXT} style={[common.btnPrimaryText, styles.sendText]}>
              {t('discover.send')}
            </Text>
          )}
        </Tappable>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { gap: 8, paddingTop: 8, paddingHorizontal: 12, borderTopWidth: StyleSheet.hairlineWidth },
  target: { flexDirection: 'row', alignItems: 'center', gap: 8, padding: 8, borderRadius: 12 },
  cancel: { width: 32, height: 32, alignItems: 'center', justifyContent: 'center' },
  row: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  fill: { flex: 1 },
  field: { minHeight: 40, borderRadius: 20, paddingHorizontal: 16 },
  send: {
    minWidth: 64,
    height: 40,
    paddingHorizontal: 14,
    borderRadius: 20,
    alignItems: 'center',
    justifyContent: 'center',
  },
  sendText: { fontSize: typography.body.fontSize },
});
