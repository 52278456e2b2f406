import { Text, type StyleProp, type TextStyle } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';

interface HighlightedBodyProps {
  text: string;
  numberOfLines?: number;
  /** There is more than this. */
  isCut?: boolean;
  onPress?: () => void;
  style: StyleProp<TextStyle>;
}

/** Somebody's words, with their topics in blue. */
export function HighlightedBody({
  text,
  numberOfLines,
  isCut,
  onPress,
  style,
}: HighlightedBodyProps) {
  const t = useTexts();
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
      {isCut && (
        <>
          … <Text style={{ color }}>{t('discover.showMore')}</Text>
        </>
      )}
    </Text>
  );
}
