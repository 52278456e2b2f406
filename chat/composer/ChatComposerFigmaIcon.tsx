import Svg, { Circle, G, Path } from 'react-native-svg';
import { useAppTheme } from '@/foundation/theme/theme';

const EYES = 'M6.5 7.3H6.51M12.1 7.3H12.11';
const KEYS =
  'M7 8H7.01M10.4 8H10.41M13.6 8H13.61M17 8H17.01M5.4 12H5.41M8.7 12H8.71M12 12H12.01M15.3 12H15.31M18.6 12H18.61';

const DRAWINGS = {
  voice: {
    box: '0 0 16.596 18.604',
    drawing: <Path d="M1.3 7.6V11M4.8 5V13.6M8.3 1.3V17.3M11.8 5V13.6M15.3 7.6V11" />,
  },
  keyboard: {
    box: '3 3 18 18',
    drawing: (
      <>
        <Path d={KEYS} strokeWidth={2.4} />
        <Path d="M8 16.5H16" />
      </>
    ),
  },
  emoji: {
    box: '0 0 18.596 18.596',
    drawing: (
      <>
        <Circle cx={9.298} cy={9.298} r={8.3} />
        <Path d={EYES} strokeWidth={2.4} />
        <Path d="M5.8 11Q9.3 15 12.8 11" />
      </>
    ),
  },
  more: {
    box: '0 0 18.596 18.596',
    drawing: (
      <>
        <Circle cx={9.298} cy={9.298} r={8.3} />
        <Path d="M9.298 5.3V13.3M5.3 9.298H13.3" />
      </>
    ),
  },
};
export type ComposerIconName = keyof typeof DRAWINGS;

/** The pictures of the buttons beside the field. */
export function ChatComposerFigmaIcon({
  name,
  size = 24,
}: {
  name: ComposerIconName;
  size?: number;
}) {
  const { v9 } = useAppTheme().theme;
  const { box, drawing } = DRAWINGS[name];
  return (
    <Svg aria-hidden width={size} height={size} viewBox={box} fill="none">
      <G stroke={v9.textSub} strokeWidth={1.7} strokeLinecap="round" strokeLinejoin="round">
        {drawing}
      </G>
    </Svg>
  );
}
