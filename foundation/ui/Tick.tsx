import { StyleSheet, View } from 'react-native';
import { useAppTheme } from '@/foundation/theme/theme';
import { Icon } from './Icon';

/** The round checkbox of a row. The row itself tells screen readers whether it is selected. */
export function Tick({ isOn }: { isOn: boolean }) {
  const { v9, colors } = useAppTheme().theme;
  return (
    <View
      style={[
        styles.box,
        { borderColor: isOn ? v9.brand : v9.textSub },
        isOn && { backgroundColor: v9.brand },
      ]}
    >
      {isOn && <Icon name="checkmark" size={15} color={colors.textOnSolidPrimary} />}
    </View>
  );
}

const styles = StyleSheet.create({
  box: {
    width: 22,
    height: 22,
    borderRadius: 11,
    borderWidth: 1.5,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
