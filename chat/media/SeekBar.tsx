import { useState } from 'react';
import { StyleSheet, Text, View, type GestureResponderEvent } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { typography } from '@/foundation/theme/tokens';
import { formatElapsed } from '@/foundation/time/timeFormat';
import type { VideoProgress } from '@/platform/media/VideoSurface.types';
import { mediaColors } from './mediaColors';

const THUMB = 12;

const shareOf = (part: number, whole: number) =>
  whole > 0 ? Math.min(1, Math.max(0, part / whole)) : 0;

interface SeekBarProps {
  state: VideoProgress;
  onSeek(seconds: number): void;
  timeText?: (seconds: number) => string;
  /** The colour of the played part. */
  color?: string;
}

/** The progress bar of a video or recording between its two times; dragging it seeks. */
export function SeekBar(props: SeekBarProps) {
  const { state, onSeek, timeText = formatElapsed, color = mediaColors.text } = props;
  const t = useTexts();
  const [width, setWidth] = useState(0);
  const { position, duration, buffered } = state;
  const played = shareOf(position, duration) * width;
  const seek = ({ nativeEvent }: GestureResponderEvent) => {
    if (duration > 0 && width > 0) onSeek(shareOf(nativeEvent.locationX, width) * duration);
  };
  return (
    <>
      <Text style={styles.time}>{timeText(position)}</Text>
      <View
        role="slider"
        aria-label={t('message.videoProgress')}
        aria-valuemin={0}
        aria-valuemax={Math.round(duration)}
        aria-valuenow={Math.round(position)}
        onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
        onStartShouldSetResponder={() => true}
        onMoveShouldSetResponder={() => true}
        onResponderGrant={seek}
        onResponderMove={seek}
        style={styles.touch}
      >
        <View pointerEvents="none" style={styles.track}>
          <View
            style={[
              styles.part,
              styles.buffered,
              { width: `${shareOf(buffered, duration) * 100}%` },
            ]}
          />
          <View style={[styles.part, { width: played, backgroundColor: color }]} />
        </View>
        <View
          pointerEvents="none"
          style={[styles.thumb, { left: Math.max(0, Math.min(width - THUMB, played - THUMB / 2)) }]}
        />
      </View>
      <Text style={styles.time}>{timeText(duration)}</Text>
    </>
  );
}

const styles = StyleSheet.create({
  time: {
    color: mediaColors.text,
    ...typography.small,
    fontVariant: ['tabular-nums'],
  },
  touch: { flex: 1, height: 44, marginHorizontal: 10, justifyContent: 'center' },
  track: { height: 3, borderRadius: 2, overflow: 'hidden', backgroundColor: mediaColors.quiet },
  part: { position: 'absolute', left: 0, top: 0, bottom: 0, backgroundColor: mediaColors.text },
  buffered: { opacity: 0.4 },
  thumb: {
    position: 'absolute',
    width: THUMB,
    height: THUMB,
    borderRadius: THUMB / 2,
    backgroundColor: mediaColors.text,
  },
});
