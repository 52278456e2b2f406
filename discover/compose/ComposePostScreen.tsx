import { useNavigation } from '@react-navigation/native';
import { useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, Text, TextInput, View } from 'react-native';
import { describeInteractionFailure } from '@/discover/posts/describeInteractionFailure';
import { prependNewPost, squareFeed, updateCachedPost } from '@/discover/posts/postCache';
import { buildRepostChainText } from '@/discover/posts/repostChain';
import { confirmAction } from '@/discover/posts/confirmAction';
import {
  isPostPublishInFlight,
  postPublishPipeline,
  usePostPublishState,
  type PickedImage,
} from '@/discover/publishing/postPublishPipeline';
import { publishRepost } from '@/foundation/api/social/publishing';
import type { PostVisibility, SocialPost } from '@/foundation/api/social/posts.types';
import { useTexts } from '@/foundation/i18n/texts';
import type { ScreenProps } from '@/foundation/navigation/routes';
import { useLeave } from '@/foundation/navigation/useLeave';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { SheetAction } from '@/foundation/ui/layers/SheetAction';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import { useAppSafeAreaInsets } from '@/foundation/ui/page/safeArea';
import { ScreenHeader } from '@/foundation/ui/page/ScreenHeader';
import { useAction } from '@/foundation/ui/useAction';
import { KeyboardAvoider } from '@/platform/device/KeyboardAvoider';
import { createIdempotentCall } from '@/foundation/api/idempotentCall';
import { showSocialRewardToast } from '@/tasks/rewards/socialReward';
import { ComposeTools } from './ComposeTools';
import { MAX_POST_IMAGES } from './pickPostImages';
import { RepostQuote } from './RepostQuote';
import { SortableImageGrid } from './SortableImageGrid';
import { VisibilitySheet } from './VisibilitySheet';

const MAX_POST_LENGTH = 500;
const START = { start: 0, end: 0 };

/** The key of a repost: sent again after a lost answer, it is posted once. */
const sendOnce = createIdempotentCall();

async function repost(post: SocialPost, words: string): Promise<true> {
  const { post: made, reward } = await sendOnce(`${post.id} ${words}`, (key) =>
    publishRepost(post.id, words, key),
  );
  prependNewPost(made);
  // It counts for the first post of a chain, too.
  for (let said = made.repostOf; said; said = said.repostOf) {
    updateCachedPost(said.id, { repostCount: said.repostCount });
  }
  showSocialRewardToast(reward, 'repost');
  return true;
}

/**
 * Asks before a draft is discarded, by any way back. Returns a function that leaves without asking, for a post that is
 * sent.
 */
function useDraftGuard(hasDraft: boolean, discard: () => void): () => void {
  const navigation = useNavigation();
  const leave = useLeave();
  const isSent = useRef(false);
  useEffect(
    () =>
      navigation.addListener('beforeRemove', (event) => {
        const { action } = event.data;
        // Only for the user's own way back: after a sign-out the page closes without a question.
        if (isSent.current || !/^(GO_BACK|POP)$/.test(action.type)) return;
        if (!hasDraft) return discard();
        event.preventDefault();
        void confirmAction({
          title: 'discover.discardQuestion',
          message: 'discover.discardHint',
          yes: 'discover.discard',
          no: 'discover.keepEditing',
        }).then((isSure) => {
          if (!isSure) return;
          discard();
          navigation.dispatch(action);
        });
      }),
    [navigation, hasDraft, discard],
  );
  return () => {
    isSent.current = true;
    leave();
  };
}

/** The page to write a new post, or a comment to a repost. */
export function ComposePostScreen({ route }: ScreenProps<'ComposePost'>) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const navigation = useNavigation();
  const { bottom } = useAppSafeAreaInsets();
  const repostOf = route.params?.repostOf;
  const chain = repostOf ? buildRepostChainText(repostOf) : '';
  const [left] = useState(() => (repostOf ? undefined : postPublishPipeline()?.failedDraft()));
  useEffect(() => {
    if (left) postPublishPipeline()?.takeOverFailedDraft();
  }, [left]);
  const [text, setText] = useState(left?.post.text ?? chain);
  // The cursor starts before the texts of earlier reposts; after that the user moves it.
  const [isAtStart, setAtStart] = useState(chain !== '');
  const [images, setImages] = useState<readonly PickedImage[]>(left?.post.pictures ?? []);
  const [visibility, setVisibility] = useState<PostVisibility>(left?.post.visibility ?? 'public');
  const [isChoosing, setChoosing] = useState(false);
  const [isDragging, setDragging] = useState(false);
  const field = useRef<TextInput>(null);
  const isOtherOnItsWay = isPostPublishInFlight(usePostPublishState());
  const send = useAction(repost, (error) =>
    showThemedAlert(describeInteractionFailure(error, 'post')),
  );

  const isUntouched = images.length === 0 && ['', chain.trim()].includes(text.trim());
  const leave = useDraftGuard(!isUntouched, () => {
    if (left) postPublishPipeline()?.discardFailedDraft();
  });
  const hasContent = text.trim() !== '' || images.length > 0;
  const canPublish = (hasContent || repostOf !== undefined) && !send.isRunning && !isOtherOnItsWay;
  const publish = async (mayDiscard = false) => {
    if (!canPublish) return;
    const failed = postPublishPipeline()?.failedDraft();
    if (repostOf) {
      if (await send.run(repostOf, text)) leave();
    } else if (failed && failed !== left && !mayDiscard) {
      // It has failed while this one was written, and would be lost to it.
      showThemedAlert({
        title: t('discover.lastPostFailed'),
        message: t('discover.lastPostFailedHint'),
        buttons: [
          {
            text: t('discover.tryPublishAgain'),
            onPress: () => postPublishPipeline()?.retryPostPublish(),
          },
          {
            text: t('discover.discard'),
            style: 'destructive',
            onPress: () => void publish(true),
          },
          { text: t('discover.keepEditing'), style: 'cancel' },
        ],
      });
    } else if (
      postPublishPipeline()?.startPostPublish(
        { text: text.trim(), pictures: images, visibility },
        left,
      )
    ) {
      // The feed of everybody would not have the post.
      if (visibility !== 'public') squareFeed.set('following');
      leave();
    } else {
      showThemedAlert({
        title: t('discover.stillPublishing'),
        message: t('discover.stillPublishingHint'),
      });
    }
  };
  return (
    <View style={common.page}>
      <ScreenHeader
        title={t(repostOf ? 'discover.quotePost' : 'discover.newPost')}
        backgroundColor={theme.v9.bgPage}
        bordered={false}
        onBack={() => navigation.goBack()}
        right={
          <View style={styles.publish}>
            <SheetAction
              isMain
              label={t(send.isRunning ? 'discover.posting' : 'discover.publish')}
              isReady={canPublish}
              disabled={!canPublish}
              onPress={() => void publish()}
            />
          </View>
        }
      />
      <KeyboardAvoider>
        <ScrollView
          scrollEnabled={!isDragging}
          keyboardShouldPersistTaps="handled"
          showsVerticalScrollIndicator={false}
          contentContainerStyle={[common.body, { paddingBottom: Math.max(24, bottom + 12) }]}
        >
          <View style={[common.card, styles.card]}>
            <TextInput
              ref={field}
              autoFocus
              multiline
              editable={!send.isRunning}
              aria-label={t(repostOf ? 'discover.addComment' : 'discover.whatsHappening')}
              // The texts of earlier reposts may be long already, and are never cut.
              maxLength={Math.max(MAX_POST_LENGTH, chain.length + MAX_POST_LENGTH / 2)}
              placeholder={t(repostOf ? 'discover.addComment' : 'discover.whatsHappening')}
              placeholderTextColor={theme.v9.textSub}
              value={text}
              onChangeText={(next) => {
                setText(next);
                setAtStart(false);
              }}
              selection={isAtStart ? START : undefined}
              onSelectionChange={({ nativeEvent }) => {
                if (nativeEvent.selection.end === 0) setAtStart(false);
              }}
              style={[common.bodyText, styles.field]}
            />
            {images.length > 0 && (
              <SortableImageGrid
                images={images}
                onReorder={setImages}
                onRemove={(index) => setImages(images.filter((_image, at) => at !== index))}
                onDragStateChange={setDragging}
              />
            )}
            {repostOf ? (
              <RepostQuote
                post={repostOf}
                onOpenProfile={({ userId, name, profileImage }) =>
                  navigation.navigate('DiscoverProfile', { id: userId, name, profileImage })
                }
              />
            ) : (
              <ComposeTools
                alreadyChosen={images}
                onPictures={(more) =>
                  setImages((known) => [...known, ...more].slice(0, MAX_POST_IMAGES))
                }
                onTopic={() => {
                  setText(text === '' || text.endsWith(' ') ? `${text}#` : `${text} #`);
                  field.current?.focus();
                }}
              />
            )}
          </View>
          {!repostOf && (
            <>
              <ListGroup>
                <ListRow
                  chevron
                  icon="eye-outline"
                  title={t('discover.whoCanSee')}
                  value={t(`discover.seenBy.${visibility}`)}
                  onPress={() => setChoosing(true)}
                />
              </ListGroup>
              <Text style={common.cardHint}>{t('discover.whoCanSeeHint')}</Text>
            </>
          )}
        </ScrollView>
      </KeyboardAvoider>
      <VisibilitySheet
        visible={isChoosing}
        current={visibility}
        onChoose={setVisibility}
        onClose={() => setChoosing(false)}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  publish: { paddingHorizontal: 8 },
  card: { gap: 12 },
  field: { minHeight: 120, padding: 0, outlineWidth: 0, textAlignVertical: 'top' },
});
