import { useState } from 'react';
import {
  StyleSheet,
  View,
  type AccessibilityActionEvent,
  type GestureResponderEvent,
  type StyleProp,
  type ViewStyle,
} from 'react-native';
import { useAppTheme } from '@/foundation/theme/theme';

interface SliderProps {
  /** For screen readers. */
  label: string;
  value: number;
  minimumValue?: number;
  maximumValue?: number;
  /** The distance between two values; a twentieth of the range when left out. */
  step?: number;
  onValueChange(value: number): void;
  minimumTrackTintColor?: string;
  maximumTrackTintColor?: string;
  style?: StyleProp<ViewStyle>;
}

const THUMB = 20;
const STEPS = 20;
const ACTIONS = [{ name: 'increment' }, { name: 'decrement' }];
const KEYS: Readonly<Record<string, number>> = {
  ArrowRight: 1,
  ArrowUp: 1,
  ArrowLeft: -1,
  ArrowDown: -1,
};

/** A slider, which a finger or the arrow keys move. */
export function Slider(props: SliderProps) {
  const { label, value, minimumValue = 0, maximumValue = 1, onValueChange, style } = props;
  const { v9 } = useAppTheme().theme;
  const before = props.minimumTrackTintColor ?? v9.brandDeep;
  const behind = props.maximumTrackTintColor ?? v9.divider;
  const [width, setWidth] = useState(0);
  const whole = maximumValue - minimumValue;
  const step = props.step ?? whole / STEPS;
  const part = whole > 0 ? Math.min(1, Math.max(0, (value - minimumValue) / whole)) : 0;
  const reach = Math.max(0, width - THUMB);

  const set = (wanted: number) => {
    const steps = Math.round((wanted - minimumValue) / step);
    const next = Math.min(maximumValue, Math.max(minimumValue, minimumValue + steps * step));
    if (next !== value) onValueChange(next);
  };
  const follow = ({ nativeEvent }: GestureResponderEvent) => {
    if (reach > 0) set(minimumValue + ((nativeEvent.locationX - THUMB / 2) / reach) * whole);
  };
  const keys: object = {
    onKeyDown(event: KeyboardEvent) {
      const way = KEYS[event.key];
      if (way === undefined) return;
      event.preventDefault();
      set(value + way * step);
    },
  };
  return (
    <View
      {...keys}
      role="slider"
      tabIndex={0}
      aria-label={label}
      aria-valuemin={minimumValue}
      aria-valuemax={maximumValue}
      aria-valuenow={value}
      accessibilityActions={ACTIONS}
      onAccessibilityAction={({ nativeEvent }: AccessibilityActionEvent) =>
        set(value + (nativeEvent.actionName === 'increment' ? step : -step))
      }
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      onStartShouldSetResponder={() => true}
      onMoveShouldSetResponder={() => true}
      // A sheet or a list below would take the finger as soon as it leaves the line.
      onResponderTerminationRequest={() => false}
      onResponderGrant={follow}
      onResponderMove={follow}
      style={[styles.touch, style]}
    >
      <View pointerEvents="none" style={[styles.track, { backgroundColor: behind }]} />
      <View
        pointerEvents="none"
        style={[styles.track, { width: THUMB / 2 + part * reach, backgroundColor: before }]}
      />
      <View
        pointerEvents="none"
        style={[styles.thumb, { left: part * reach, backgroundColor: before }]}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  touch: { minWidth: 44, height: 44, justifyContent: 'center' },
  track: { position: 'absolute', left: 0, width: '100%', height: 4, borderRadius: 2 },
  thumb: { position: 'absolute', width: THUMB, height: THUMB, borderRadius: THUMB / 2 },
});
