import { useState, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

interface HeaderEndProps {
  isRight?: boolean;
  children?: ReactNode;
}

/**
 * What stands beside a title. Both ends take the same room, so that the title stands in the middle as long as it fits
 * there; a long one moves aside instead of lying under a button.
 */
export function HeaderEnd({ isRight, children }: HeaderEndProps) {
  const [minWidth, setMinWidth] = useState(0);
  return (
    <View style={[styles.end, isRight && styles.right, { minWidth }]}>
      <View
        onLayout={({ nativeEvent }) => setMinWidth(nativeEvent.layout.width)}
        style={styles.content}
      >
        {children}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  end: { flexGrow: 1, flexShrink: 1, flexBasis: 0, flexDirection: 'row' },
  content: { flexDirection: 'row' },
  right: { justifyContent: 'flex-end' },
});
