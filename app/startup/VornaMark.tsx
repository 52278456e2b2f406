import Svg, { Circle, G, Path } from 'react-native-svg';
import { fixedColors } from '@/foundation/theme/tokens';

interface MarkProps {
  width: number;
  color?: string;
}

// A small margin around the sign and the name: at some widths an edge falls between two pixels.

/** The brand's sign. */
export function VornaMark({ width, color = fixedColors.white }: MarkProps) {
  return (
    <Svg width={width} height={(width * 97) / 94} viewBox="-1 -1 94 97" fill="none">
      <Path
        d="M13.5 13.5 46 81.5 64.3 43.3"
        stroke={color}
        strokeWidth={27}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
      <Circle cx={78.5} cy={13.5} r={13.5} fill={color} />
    </Svg>
  );
}

/** The brand's name, drawn. */
export function VornaWordmark({ width, color = fixedColors.white }: MarkProps) {
  return (
    <Svg width={width} height={(width * 28) / 128} viewBox="-1 -1 128 28" fill="none">
      <G stroke={color} strokeWidth={5} strokeLinecap="round" strokeLinejoin="round">
        <Path d="M2.5 2.5 11.5 23.5 20.5 2.5" />
        <Circle cx={37} cy={13} r={10.5} />
        <Path d="M58 23.5V2.5M58 11.5C58 6 61.5 2.5 67.5 2.5" />
        <Path d="M76 23.5V2.5M76 11.5C76 6 79.8 2.5 84.8 2.5S93.5 6 93.5 11.5V23.5" />
        <Circle cx={112} cy={13} r={10.5} />
        <Path d="M122.5 2.5V23.5" />
      </G>
    </Svg>
  );
}
