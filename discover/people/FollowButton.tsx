import { StyleSheet, Text, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { Tappable } from '@/foundation/ui/Tappable';
import { useAction } from '@/foundation/ui/useAction';
import { toggleFollow } from '@/discover/posts/postActions';
import { explainFailure } from '@/foundation/ui/attempt';
import { typography } from '@/foundation/theme/tokens';

interface FollowButtonProps {
  userId: string;
  isFollowing: boolean;
  /** Changes at once, without waiting for the service; for lists of people to follow one after another. */
  isEager?: boolean;
}

/** Follows a person; asks before unfollowing. */
export function FollowButton({ userId, isFollowing, isEager }: FollowButtonProps) {
  const t = useTexts();
  const { v9, colors } = useAppTheme().theme;
  const follow = useAction(
    () => toggleFollow(userId, isFollowing),
    explainFailure('discover.followFailed', 'discover.tryAgain'),
  );
  const looksFollowed = isFollowing || (isEager === true && follow.isRunning);
  const look = looksFollowed
    ? { backgroundColor: v9.bgField, borderColor: v9.bgField }
    : { borderColor: v9.brandDeep };
  const color = looksFollowed ? colors.textSecondary : v9.brandDeep;
  return (
    <Tappable
      aria-busy={follow.isRunning}
      disabled={follow.isRunning}
      onPress={() => void follow.run()}
      style={styles.reach}
    >
      <View style={[styles.button, look, follow.isRunning && styles.busy]}>
        <Text {...SNUG_TEXT} style={[styles.text, { color }]}>
          {t(looksFollowed ? 'discover.followed' : 'discover.follow')}
        </Text>
      </View>
    </Tappable>
  );
}

const styles = StyleSheet.create({
  reach: { minHeight: 28, justifyContent: 'center' },
  button: {
    height: 28,
    minWidth: 60,
    paddingHorizontal: 12,
    borderWidth: 1,
    borderRadius: 14,
    alignItems: 'center',
    justifyContent: 'center',
  },
  busy: { opacity: 0.4 },
  text: { ...typography.small, fontWeight: '600' },
});
