import { useEffect, useMemo, useState, type ReactNode } from 'react';
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { useStore } from '@/foundation/flow/store';
import { isRowSwiped } from '@/foundation/ui/isRowSwiped';
import { runAfterInteractions } from '@/foundation/ui/page/runAfterInteractions';
import { closeOnBack } from '@/platform/device/panels';
import { RightClickView } from '@/platform/device/RightClickView';
import { dismissConversationSwipeActions, openedSwipeRow } from './swipeRows';

interface ConversationSwipeRowProps {
  /** The row's id among all rows that can be open. */
  id: string;
  rightContentWidth?: number;
  /** Movement in px below which a gesture is ignored. */
  directionalDistanceChangeThreshold?: number;
  rightContent: () => ReactNode;
  rightContainerStyle?: StyleProp<ViewStyle>;
  children: ReactNode;
}

const SNAP_MS = 100;
const FAST_PX_PER_S = 200;

/** Slides to the left to uncover its actions. It snaps: the row is open or closed, never between. */
export function ConversationSwipeRow(props: ConversationSwipeRowProps) {
  const { id, rightContentWidth = 0, directionalDistanceChangeThreshold = 6 } = props;
  const { rightContent, rightContainerStyle, children } = props;
  const isOpen = useStore(openedSwipeRow, (open) => open === id);
  const [hasActions, setHasActions] = useState(false);
  if (isOpen && !hasActions) setHasActions(true);

  const offset = useSharedValue(0);
  useEffect(() => {
    offset.set(withTiming(isOpen ? -rightContentWidth : 0, { duration: SNAP_MS }));
    if (isOpen) return closeOnBack(dismissConversationSwipeActions);
    // Closed rows don't render their actions: there may be a thousand rows.
    const timer = setTimeout(() => setHasActions(false), SNAP_MS);
    return () => clearTimeout(timer);
  }, [isOpen, offset, rightContentWidth]);

  // A row that goes in the middle of a swipe hears no end of it, and no button would react any more.
  useEffect(() => () => isRowSwiped.set(false), []);

  const pan = useMemo(() => {
    const snap = (open: boolean) =>
      openedSwipeRow.set((current) => (open ? id : current === id ? null : current));
    return Gesture.Pan()
      .runOnJS(true)
      .activeOffsetX([-directionalDistanceChangeThreshold, directionalDistanceChangeThreshold])
      .failOffsetY([-10, 10])
      .onStart(() => isRowSwiped.set(true))
      .onUpdate(({ translationX, translationY }) => {
        if (Math.abs(translationX) >= Math.abs(translationY)) snap(translationX < 0);
      })
      .onEnd(({ translationX, velocityX }) => snap(translationX < 0 && velocityX < FAST_PX_PER_S))
      .onFinalize(() => void runAfterInteractions(() => isRowSwiped.set(false)));
  }, [directionalDistanceChangeThreshold, id]);

  const moved = useAnimatedStyle(() => ({ transform: [{ translateX: offset.get() }] }));
  return (
    <RightClickView onRightClick={() => openedSwipeRow.set(id)} style={styles.clip}>
      <GestureDetector gesture={pan} touchAction="pan-y">
        <Animated.View style={moved}>
          {children}
          {hasActions && (
            <View
              style={[
                styles.actions,
                { width: rightContentWidth, right: -rightContentWidth },
                rightContainerStyle,
              ]}
            >
              {rightContent()}
            </View>
          )}
        </Animated.View>
      </GestureDetector>
    </RightClickView>
  );
}

const styles = StyleSheet.create({
  clip: { overflow: 'hidden' },
  actions: { position: 'absolute', top: 0, bottom: 0, flexDirection: 'row' },
});
