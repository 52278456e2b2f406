import type { PropsWithChildren } from 'react';
import { StyleSheet, View } from 'react-native';
import { callOverlay, LIVEKIT_CALL_BANNER_HEIGHT } from '@/calls/callOverlay';
import { useStore } from '@/foundation/flow/store';
import { useAppTheme } from '@/foundation/theme/theme';

/** Moves its content down while a minimised call has its bar above it. */
export function RoomForCallBanner({ children }: PropsWithChildren) {
  const isMinimised = useStore(callOverlay, ({ minimized }) => minimized);
  const { colors } = useAppTheme().theme;
  const paddingTop = isMinimised ? LIVEKIT_CALL_BANNER_HEIGHT : 0;
  return (
    <View style={[styles.fill, { paddingTop, backgroundColor: colors.bgCanvas }]}>{children}</View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
