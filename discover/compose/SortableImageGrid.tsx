import { Image } from 'expo-image';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated from 'react-native-reanimated';
import type { PickedImage } from '@/discover/publishing/postPublishPipeline';
import { createStore, useStore } from '@/foundation/flow/store';
import { useTexts } from '@/foundation/i18n/texts';
import { fixedColors } from '@/foundation/theme/tokens';
import { RemoveCorner } from '@/foundation/ui/RemoveCorner';
import { COLUMNS, GAP, moveItem, dropIndexOf } from './dragOrder';

interface SortableImageGridProps {
  images: readonly PickedImage[];
  onReorder(images: PickedImage[]): void;
  onRemove(index: number): void;
  onDragStateChange(isDragging: boolean): void;
}

interface Drag {
  uri: string;
  origin: number;
  x: number;
  y: number;
}

const LONG_PRESS_MS = 300;
const LONG_PRESS_SLOP = 12;
const MAKES_ROOM_MS = 180;

/** The chosen photos. Hold and drag one to change the order. */
export function SortableImageGrid(props: SortableImageGridProps) {
  const { images, onReorder, onRemove, onDragStateChange } = props;
  const t = useTexts();
  const [width, setWidth] = useState(0);
  // A store, since the gesture lasts for many renders and has to read the present state.
  const [held] = useState(() => createStore<Drag | undefined>(undefined));
  const drag = useStore(held);
  const side = Math.floor((width - GAP * (COLUMNS - 1)) / COLUMNS);
  const placeOf = (index: number) => ({
    left: (index % COLUMNS) * (side + GAP),
    top: Math.floor(index / COLUMNS) * (side + GAP),
  });
  const rows = Math.ceil(images.length / COLUMNS);

  const gesture = Gesture.Pan()
    .runOnJS(true)
    .activateAfterLongPress(LONG_PRESS_MS)
    .failOffsetX([-LONG_PRESS_SLOP, LONG_PRESS_SLOP])
    .failOffsetY([-LONG_PRESS_SLOP, LONG_PRESS_SLOP])
    .onStart(({ x, y }) => {
      const column = Math.floor(x / (side + GAP));
      const origin = Math.floor(y / (side + GAP)) * COLUMNS + column;
      const picture = images[origin];
      if (side <= 0 || !picture) return;
      held.set({ uri: picture.uri, origin, x: 0, y: 0 });
      onDragStateChange(true);
    })
    .onUpdate(({ translationX: x, translationY: y }) => {
      const now = held.get();
      if (!now) return;
      held.set({ ...now, x, y });
      const from = images.findIndex(({ uri }) => uri === now.uri);
      const to = dropIndexOf({ side, count: images.length }, now.origin, { x, y });
      if (from >= 0 && from !== to) onReorder(moveItem(images, from, to));
    })
    .onFinalize(() => {
      if (!held.get()) return;
      held.set(undefined);
      onDragStateChange(false);
    });

  return (
    <GestureDetector gesture={gesture} touchAction={drag ? 'none' : 'pan-y'}>
      <View
        onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
        style={{ height: Math.max(0, rows * (side + GAP) - GAP) }}
      >
        {side > 0 &&
          images.map(({ uri }, index) => (
            <Animated.View
              key={uri}
              style={[
                styles.cell,
                { width: side, height: side, ...placeOf(index) },
                drag && { transitionProperty: ['left', 'top'], transitionDuration: MAKES_ROOM_MS },
                drag?.uri === uri && styles.left,
              ]}
            >
              <Picture uri={uri} />
              <RemoveCorner label={t('discover.removePhoto')} onPress={() => onRemove(index)} />
            </Animated.View>
          ))}
        {drag && (
          <View
            pointerEvents="none"
            style={[
              styles.cell,
              styles.floating,
              { width: side, height: side, ...placeOf(drag.origin) },
              { transform: [{ translateX: drag.x }, { translateY: drag.y }] },
            ]}
          >
            <Picture uri={drag.uri} />
          </View>
        )}
      </View>
    </GestureDetector>
  );
}

function Picture({ uri }: { uri: string }) {
  return (
    <View pointerEvents="none" style={StyleSheet.absoluteFill}>
      <Image aria-hidden source={uri} contentFit="cover" style={styles.picture} />
    </View>
  );
}

const styles = StyleSheet.create({
  cell: { position: 'absolute', borderRadius: 12, overflow: 'hidden', userSelect: 'none' },
  left: { opacity: 0.25 },
  floating: {
    opacity: 0.95,
    shadowColor: fixedColors.black,
    shadowOffset: { width: 0, height: 6 },
    shadowOpacity: 0.25,
    shadowRadius: 12,
    elevation: 8,
  },
  picture: { width: '100%', height: '100%' },
});
