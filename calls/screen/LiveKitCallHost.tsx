import { StyleSheet, View } from 'react-native';
import { callOverlay } from '@/calls/callOverlay';
import { useStore } from '@/foundation/flow/store';
import { lazyScreen } from '@/foundation/navigation/lazyScreen';

/** Camera, microphone and rooms are no part of the app's start. */
const LiveKitCallScreen = lazyScreen(
  async () => (await import('./LiveKitCallScreen')).LiveKitCallScreen,
);

/** Stands once over the navigation and shows the call that runs, over the whole screen or as a bar. */
export function LiveKitCallHost() {
  const target = useStore(callOverlay, (overlay) => overlay.target);
  const sessionKey = useStore(callOverlay, (overlay) => overlay.sessionKey);
  if (!target) return null;
  return (
    <View pointerEvents="box-none" style={StyleSheet.absoluteFill}>
      <LiveKitCallScreen key={sessionKey} target={target} />
    </View>
  );
}
