import { StyleSheet } from 'react-native';
import { fixedColors } from '@/foundation/theme/tokens';
import { Icon } from './Icon';
import { Tappable } from './Tappable';

interface RemoveCornerProps {
  /** For screen readers. */
  label: string;
  onPress: () => void;
}

/** The button that removes a picture, in its corner. */
export const RemoveCorner = ({ label, onPress }: RemoveCornerProps) => (
  <Tappable aria-label={label} onPress={onPress} style={styles.cross}>
    <Icon name="close" size={14} color={fixedColors.white} />
  </Tappable>
);

const styles = StyleSheet.create({
  cross: {
    position: 'absolute',
    top: 6,
    right: 6,
    width: 24,
    height: 24,
    borderRadius: 12,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: fixedColors.deepVeil,
  },
});
