import { Image } from 'expo-image';
import { useCallback, useEffect, useMemo, useState } from 'react';
import { ActivityIndicator, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import Animated, { useAnimatedStyle, withTiming } from 'react-native-reanimated';
import { withTimeout } from '@/foundation/flow/withTimeout';
import { useTexts } from '@/foundation/i18n/texts';
import { typography } from '@/foundation/theme/tokens';
import { PostActionSheet } from '@/foundation/ui/layers/ActionSheet';
import { useAppSafeAreaInsets } from '@/foundation/ui/page/safeArea';
import { useAction } from '@/foundation/ui/useAction';
import { useArrowKeys } from '@/platform/device/arrowKeys';
import { useChatMediaCache } from './useChatMediaCache';
import { mediaColors } from './mediaColors';
import type { PreviewMediaItem } from './mediaPreview';
import { frameOf, type Size } from './previewImageFrame';
import { PreviewTop } from './PreviewTop';
import { saveImageToGallery } from './saveMedia';
import { WatermarkedPicture, type UnmarkedPicture } from './WatermarkedPicture';
import { usePictureGestures, type PictureMotion } from './usePictureGestures';

interface PicturePreviewProps {
  pictures: readonly PreviewMediaItem[];
  initialIndex: number;
  /** The sender's name, which saved pictures bear. */
  author?: string;
  onClose(): void;
}

const LONGEST_MARKING_MS = 5000;
const COUNTER_MS = 1000;
const NOBODY_KNOWS: Size = { width: 0, height: 0 };

/** Pictures over the whole screen: swipe to the others, zoom in, tap to leave. */
export function ImagePreviewSession(props: PicturePreviewProps) {
  const { pictures, initialIndex, author, onClose } = props;
  const t = useTexts();
  const { width, height } = useWindowDimensions();
  const [index, setIndex] = useState(initialIndex);
  const [measured, setMeasured] = useState<ReadonlyMap<string, Size>>(new Map());
  const [isAsking, setAsking] = useState(false);
  const [unmarked, setUnmarked] = useState<UnmarkedPicture>();
  const counter = useCounter();
  const page = useMemo(() => ({ width, height }), [width, height]);
  const count = pictures.length;

  const sizeOf = (item: PreviewMediaItem | undefined): Size => {
    if (!item) return NOBODY_KNOWS;
    return item.width > 0 && item.height > 0 ? item : (measured.get(item.url) ?? NOBODY_KNOWS);
  };
  const turn = (next: number) => {
    setIndex(next);
    counter.show();
  };
  const { motion, gesture } = usePictureGestures({
    page,
    index,
    count,
    picture: sizeOf(pictures[index]),
    onTurn: turn,
    onTurning: counter.show,
    onTap: onClose,
    onLongPress() {
      setAsking(true);
      counter.show();
    },
  });
  const step = (by: number) => {
    const next = index + by;
    if (!pictures[next]) return;
    motion.place.set(withTiming(next));
    turn(next);
  };
  useArrowKeys(step);
  const saving = useAction(async () => {
    const picture = pictures[index];
    if (!picture) return;
    const size = sizeOf(picture);
    const canBeMarked = author !== undefined && picture.type !== 'gif' && size.width > 0;
    const captureWatermarkedImage = (uri: string) => {
      const made = new Promise<string | null>((onMade) =>
        setUnmarked({ uri, size, name: author ?? '', onMade }),
      );
      return withTimeout(made, LONGEST_MARKING_MS).catch(() => null);
    };
    await saveImageToGallery(picture, canBeMarked ? captureWatermarkedImage : undefined);
    setUnmarked(undefined);
  }, 'imagePreview.saveFailed');

  const moved = useAnimatedStyle(() => ({
    transform: [{ translateX: -motion.place.get() * width }],
  }));
  return (
    <View style={styles.ground}>
      <GestureDetector gesture={gesture} touchAction="none">
        <View
          accessible
          role="img"
          aria-label={`${t('preview.image')} ${index + 1} / ${count}`}
          style={styles.fill}
        >
          {/* The pictures take no touches: a browser would drag them out of the page. */}
          <Animated.View pointerEvents="none" style={[styles.fill, moved]}>
            {pictures.map(
              (picture, at) =>
                Math.abs(at - index) <= 1 && (
                  <PreviewImagePage
                    key={`${picture.messageId || picture.url}:${at}`}
                    picture={picture}
                    size={sizeOf(picture)}
                    page={page}
                    left={at * width}
                    motion={at === index ? motion : undefined}
                    onMeasured={(size) =>
                      setMeasured((known) => new Map(known).set(picture.url, size))
                    }
                  />
                ),
            )}
          </Animated.View>
        </View>
      </GestureDetector>
      {unmarked && <WatermarkedPicture {...unmarked} />}
      <PreviewTop
        saveLabel={t('imagePreview.saveImage')}
        isSaving={saving.isRunning}
        onSave={() => void saving.run()}
        onClose={onClose}
      />
      {count > 1 && counter.isShown && <Counter text={`${index + 1} / ${count}`} />}
      <PostActionSheet
        visible={isAsking}
        cancelLabel={t('common.cancel')}
        onClose={() => setAsking(false)}
        actions={[
          {
            key: 'save',
            label: t('imagePreview.saveImage'),
            icon: 'download-outline',
            onPress: () => void saving.run(),
          },
        ]}
      />
    </View>
  );
}

interface PicturePageProps {
  picture: PreviewMediaItem;
  size: Size;
  page: Size;
  left: number;
  /** Of the picture in view; the others lie whole on their pages. */
  motion?: PictureMotion;
  onMeasured(size: Size): void;
}

function PreviewImagePage({ picture, size, page, left, motion, onMeasured }: PicturePageProps) {
  const { url, messageId } = picture;
  const copy = useChatMediaCache({ sourceUri: url, kind: 'image', messageId });
  const { width, height } = frameOf(size, page);
  const transform = useAnimatedStyle(() =>
    motion
      ? {
          transform: [
            { translateX: motion.x.get() },
            { translateY: motion.y.get() },
            { scale: motion.scale.get() },
          ],
        }
      : { transform: [{ translateX: 0 }, { translateY: 0 }, { scale: 1 }] },
  );
  return (
    <View style={[styles.page, page, { left }]}>
      {copy.uri !== '' ? (
        <Animated.View style={[{ width, height }, transform]}>
          <Image
            source={copy.uri}
            contentFit="contain"
            cachePolicy="memory"
            style={styles.fill}
            onLoad={({ source }) => onMeasured({ width: source.width, height: source.height })}
            onError={() => copy.isUsingCache && copy.fallbackToRemote()}
          />
        </Animated.View>
      ) : (
        copy.isCaching && <ActivityIndicator size="large" color={mediaColors.text} />
      )}
    </View>
  );
}

/** The position among the pictures, shown for a moment after each change. */
function useCounter() {
  const [shownTimes, setShownTimes] = useState(1);
  const [hiddenAfter, setHiddenAfter] = useState(0);
  useEffect(() => {
    const timer = setTimeout(() => setHiddenAfter(shownTimes), COUNTER_MS);
    return () => clearTimeout(timer);
  }, [shownTimes]);
  const show = useCallback(() => setShownTimes((times) => times + 1), []);
  return { isShown: hiddenAfter < shownTimes, show };
}

function Counter({ text }: { text: string }) {
  const { bottom } = useAppSafeAreaInsets();
  return (
    <View pointerEvents="none" style={[styles.counter, { bottom: bottom + 24 }]}>
      <Text style={styles.counterText}>{text}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  ground: { flex: 1, overflow: 'hidden', backgroundColor: mediaColors.ground },
  fill: { flex: 1 },
  page: {
    position: 'absolute',
    top: 0,
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
  },
  counter: {
    position: 'absolute',
    alignSelf: 'center',
    paddingHorizontal: 12,
    paddingVertical: 5,
    borderRadius: 16,
    backgroundColor: mediaColors.shade,
  },
  counterText: { color: mediaColors.text, ...typography.base },
});
