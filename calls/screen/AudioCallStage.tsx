import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { SystemImAvatar } from '@/foundation/ui/people/Avatar';
import { SNUG_TEXT } from '@/foundation/ui/snugText';

interface AudioCallStageProps {
  peerLabel: string;
  avatar?: string;
  subtitle: string;
  /** The line shows only the time, which a screen reader must not read every second. */
  isClock: boolean;
  /** A second line about problems, such as the other person's connection. */
  note?: string;
}

/** A phone on its side has no room for a large face. */
const LOW = 500;

/** The other person's picture and name, while there is no video of them. */
export function AudioCallStage({
  peerLabel,
  avatar,
  subtitle,
  isClock,
  note,
}: AudioCallStageProps) {
  const { v9 } = useAppTheme().theme;
  const isLow = useWindowDimensions().height < LOW;
  return (
    <View style={styles.stage}>
      <SystemImAvatar uri={avatar} name={peerLabel} size={isLow ? 88 : 144} />
      <Text
        role="heading"
        {...SNUG_TEXT}
        numberOfLines={2}
        style={[styles.name, { color: v9.textTitle }]}
      >
        {peerLabel}
      </Text>
      {/* Empty lines keep their place. */}
      <Text
        aria-live={isClock ? 'off' : 'polite'}
        {...SNUG_TEXT}
        style={[styles.subtitle, { color: v9.textSub }]}
      >
        {subtitle}
      </Text>
      <Text aria-live="polite" {...SNUG_TEXT} style={[styles.note, { color: v9.textSub }]}>
        {note}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  stage: { flex: 1, alignItems: 'center', justifyContent: 'center', paddingBottom: 24 },
  name: {
    maxWidth: '80%',
    marginTop: 24,
    fontSize: 24,
    lineHeight: 30,
    fontWeight: '600',
    textAlign: 'center',
  },
  subtitle: {
    minHeight: 21,
    marginTop: 8,
    ...typography.large,
    fontVariant: ['tabular-nums'],
  },
  note: { minHeight: 19, marginTop: 4, ...typography.base },
});
