import { StyleSheet, View } from 'react-native';
import { ReplayCard } from './ReplayCard';
import type { ReplayViewModel } from './replay';

interface ReplayGridProps {
  replays: readonly ReplayViewModel[];
  onOpen(replay: ReplayViewModel): void;
  onMore?(replay: ReplayViewModel): void;
}

/** Replays as cards, two in a row. */
export function ReplayGrid({ replays, onOpen, onMore }: ReplayGridProps) {
  const rows = replays.flatMap((replay, index) =>
    index % 2 === 0 ? [[replay, replays[index + 1]]] : [],
  );
  return rows.map((row) => (
    <View key={row[0]?.replayId} style={styles.row}>
      {row.map((replay, index) =>
        replay ? (
          <ReplayCard
            key={replay.replayId}
            item={replay}
            dimmed={replay.status !== 'ready'}
            onPress={() => onOpen(replay)}
            onMore={onMore && (() => onMore(replay))}
          />
        ) : (
          <View key={index} style={styles.free} />
        ),
      )}
    </View>
  ));
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 12 },
  free: { flex: 1 },
});
