import { Text, type StyleProp, type TextStyle } from 'react-native';
import { useAppTheme } from '@/foundation/theme/theme';

interface HighlightedBodyProps {
  text: string;
  numberOfLines?: number;
  onPress?: () => void;
  style: StyleProp<TextStyle>;
}

/** The text of a post, with its topics in blue. */
export function HighlightedBody({ text, numberOfLines, onPress, style }: HighlightedBodyProps) {
  const color = useAppTheme().theme.v9.brandDeep;
  return (
    <Text numberOfLines={numberOfLines} onPress={onPress} style={style}>
      {text.split(/(#[^\s#]+)/).map((piece, at) =>
        piece.startsWith('#') ? (
          <Text key={at} style={{ color }}>
            {piece}
          </Text>
        ) : (
          piece
        ),
      )}
    </Text>
  );
}
