import Svg, { Path } from 'react-native-svg';
import { envelopeColors } from '../rules/redpacketColors';

/** Where the flap of a red packet reaches over its pocket. */
export const FlapEdge = () => (
  <Svg aria-hidden width="100%" height={14} viewBox="0 0 232 14" preserveAspectRatio="none">
    <Path d="M0 -1V1Q116 24 232 1V-1Z" fill={envelopeColors.ground} />
    <Path d="M0 1Q116 24 232 1" stroke={envelopeColors.gold} strokeWidth={1.5} fill="none" />
  </Svg>
);
