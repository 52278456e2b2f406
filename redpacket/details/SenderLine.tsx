import { StyleSheet, Text, View, type StyleProp, type TextStyle } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';

interface SenderLineProps {
  /** Both begin with the name, in either language. */
  text: 'assets.redpacket.senderPacketTitle' | 'assets.redpacket.senderPacketTitleVerbose';
  name: string;
  style: StyleProp<TextStyle>;
}

/** The sender's name in a sentence on one line: only a long name is cut. */
export function SenderLine({ text, name, style }: SenderLineProps) {
  const t = useTexts();
  return (
    <View role="heading" style={styles.line}>
      <Text numberOfLines={1} style={[style, styles.name]}>
        {name}
      </Text>
      <Text style={[style, styles.deed]}>{t(text, { name: '' })}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', maxWidth: '100%' },
  name: { flexShrink: 1 },
  deed: { flexShrink: 0 },
});
