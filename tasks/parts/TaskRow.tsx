import type { ReactNode } from 'react';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Icon, type IconName } from '@/foundation/ui/Icon';
import { Tappable } from '@/foundation/ui/Tappable';
import { PointsPill } from './PointsPill';

interface TaskRowProps {
  icon: IconName;
  title: string;
  /** The reward for the task. */
  reward?: string;
  about: ReactNode;
  isDone?: boolean;
  /** Shown below the texts, such as the progress. */
  children?: ReactNode;
  /** The label of the task's action. */
  action: string;
  /** The task can't be done now; the label says why. */
  isClosed?: boolean;
  /** The task's action is running: a spinner replaces the label, and taps do nothing. */
  loading?: boolean;
  onPress?: () => void;
}

/** A task with its reward and action. */
export function TaskRow(props: TaskRowProps) {
  const { icon, title, reward, about, isDone = false, isClosed = false, loading, children } = props;
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const { v9 } = theme;
  const isOpen = !isDone && !isClosed;
  return (
    <Tappable
      feedback="highlight"
      disabled={isDone || loading || !props.onPress}
      aria-busy={loading}
      aria-disabled={!isOpen}
      onPress={props.onPress}
      style={common.pictureRow}
    >
      <View style={[common.iconTile, { backgroundColor: isDone ? v9.incomeSoft : v9.iconTileBg }]}>
        <Icon
          name={isDone ? 'checkmark' : icon}
          size={20}
          color={isDone ? v9.income : v9.brandDeep}
        />
      </View>
      <View style={common.pictureRowTexts}>
        <View style={styles.title}>
          <Text style={[common.rowTitle, isDone && { color: v9.textSub }]}>{title}</Text>
          {reward ? <PointsPill text={reward} /> : null}
        </View>
        <Text style={common.subText}>{about}</Text>
        {children}
      </View>
      {isOpen ? (
        <View style={common.btnTonalSm}>
          <Text style={[common.btnTonalSmText, loading && styles.unseen]}>{props.action}</Text>
          {loading && (
            <ActivityIndicator size="small" color={v9.brandDeep} style={StyleSheet.absoluteFill} />
          )}
        </View>
      ) : (
        <Text style={[common.subText, isDone && { color: v9.income }]}>{props.action}</Text>
      )}
    </Tappable>
  );
}

const styles = StyleSheet.create({
  unseen: { opacity: 0 },
  title: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 8, rowGap: 2 },
});
