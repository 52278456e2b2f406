import { useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, useWindowDimensions, type GestureResponderEvent } from 'react-native';
import Animated, {
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withSequence,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import { useStore } from '@/foundation/flow/store';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { Overlay } from '@/foundation/ui/layers/overlay';
import { useAppSafeAreaInsets } from '@/foundation/ui/page/safeArea';
import { onForegroundChange } from '@/platform/device/appState';
import { closeOnBack } from '@/platform/device/panels';
import type { Composer } from '@/chat/composer/composer';
import { sendRecording } from '@/chat/composer/media/sendMedia';
import type { Hold } from './hold';
import { CANCEL, cancelTop, RecordingOverlay } from './RecordingOverlay';
import { createVoiceRecordSession } from './voiceRecordSession';

const HOLD_AFTER_MS = 220;
/** Below the cancel control, for fingers that are wider than a point. */
const MARGIN = 20;

/** Records a voice message while it is held down. */
export function HoldToTalk({ composer }: { composer: Composer }) {
  const t = useTexts();
  const { colors, v9 } = useAppTheme().theme;
  const window = useWindowDimensions();
  const { bottom } = useAppSafeAreaInsets();
  const [talk] = useState(() =>
    createVoiceRecordSession((recording) => sendRecording(composer, recording)),
  );
  const hold = useStore(talk.hold);
  const { scaled, bounce } = useLivelyButton(hold);
  const holding = useRef<ReturnType<typeof setTimeout>>(undefined);

  // Leaving the chat or the app stops the recording and sends nothing.
  useEffect(() => {
    const leave = () => talk.dispatch({ type: 'leave' });
    const stop = onForegroundChange((isHere) => {
      if (!isHere) leave();
    });
    return () => {
      stop();
      leave();
    };
  }, [talk]);

  const isHeld = 'intent' in hold;
  // The back button cancels the recording. The page stays, or the lifted finger would press something below it.
  useEffect(() => {
    if (isHeld) return closeOnBack(() => talk.dispatch({ type: 'leave' }));
  }, [isHeld, talk]);

  // A finger that was thrown up past the cancel control means it too.
  const aim = ({ nativeEvent: { pageY } }: GestureResponderEvent) => {
    const end = cancelTop(window.height, bottom) + CANCEL.height + MARGIN;
    talk.dispatch({ type: 'aim', intent: pageY <= end ? 'cancel' : 'send' });
  };
  const end = () => {
    bounce(talk.hold.get());
    talk.dispatch({ type: 'release' });
  };
  const press = () => {
    talk.dispatch({ type: 'press' });
    clearTimeout(holding.current);
    holding.current = setTimeout(() => talk.dispatch({ type: 'held' }), HOLD_AFTER_MS);
  };
  const release = (event: GestureResponderEvent) => {
    aim(event);
    end();
  };

  const begin = () => {
    talk.dispatch({ type: 'press' });
    talk.dispatch({ type: 'held' });
  };
  const keys: object = {
    onKeyDown(event: KeyboardEvent) {
      if (!KEYS.has(event.key)) return;
      event.preventDefault();
      if (!event.repeat) begin();
    },
    onKeyUp: (event: KeyboardEvent) => KEYS.has(event.key) && end(),
    onBlur: () => talk.dispatch({ type: 'leave' }),
  };

  const isCancelling = isHeld && hold.intent === 'cancel';
  const ground = isCancelling ? v9.redpacketBg : isHeld ? v9.brand : v9.bgCard;
  const color = isCancelling ? v9.dangerText : isHeld ? colors.textOnSolidPrimary : v9.textTitle;
  return (
    <Animated.View
      {...keys}
      accessible
      role="button"
      tabIndex={0}
      aria-label={t('voice.hold')}
      // Users of a screen reader can't hold the button: one tap begins, the next one sends.
      accessibilityActions={ACTIONS}
      onAccessibilityAction={isHeld ? end : begin}
      onStartShouldSetResponder={() => true}
      onResponderTerminationRequest={() => false}
      onResponderGrant={press}
      onResponderMove={aim}
      onResponderRelease={release}
      // Something else has taken over the touch, such as a call.
      onResponderTerminate={() => talk.dispatch({ type: 'leave' })}
      {...NO_MENU}
      style={[styles.button, { backgroundColor: ground }, scaled]}
    >
      <Text selectable={false} style={[styles.label, { color }]}>
        {t(hold.phase === 'recording' ? 'voice.release' : 'voice.hold')}
      </Text>
      {isHeld && (
        <Overlay>
          <RecordingOverlay talk={talk} />
        </Overlay>
      )}
    </Animated.View>
  );
}

const PULSE = { duration: 520 };
/** What becomes of the recording is felt as the finger leaves. */
const BOUNCES = {
  send: { to: 1.08, duration: 110, spring: { stiffness: 809, damping: 25 } },
  cancel: { to: 0.96, duration: 90, spring: { stiffness: 882, damping: 22 } },
};

/** The button pulses while it records something that will be sent, and springs back when it is let go. */
function useLivelyButton(hold: Hold) {
  const pulse = useSharedValue(1);
  const spring = useSharedValue(1);
  const isPulsing = hold.phase === 'recording' && hold.intent === 'send';
  useEffect(() => {
    if (!isPulsing) return;
    pulse.set(withRepeat(withSequence(withTiming(1.045, PULSE), withTiming(1, PULSE)), -1));
    return () => pulse.set(withTiming(1, { duration: 90 }));
  }, [isPulsing, pulse]);
  const scaled = useAnimatedStyle(() => ({ transform: [{ scale: pulse.get() * spring.get() }] }));
  const bounce = (released: Hold) => {
    if (released.phase !== 'recording') return;
    const { to, duration, spring: back } = BOUNCES[released.intent];
    spring.set(withSequence(withTiming(to, { duration }), withSpring(1, back)));
  };
  return { scaled, bounce };
}

const KEYS = new Set([' ', 'Enter']);
const ACTIONS = [{ name: 'activate' }];

/** A browser answers a long press with a menu, which would end the hold. */
const NO_MENU: object = {
  onContextMenu(event: Event) {
    event.preventDefault();
    event.stopPropagation();
  },
};

const styles = StyleSheet.create({
  button: {
    flex: 1,
    height: 40,
    marginVertical: 2,
    borderRadius: 20,
    alignItems: 'center',
    justifyContent: 'center',
    userSelect: 'none',
    cursor: 'pointer',
  },
  label: { ...typography.body, fontWeight: '600' },
});
