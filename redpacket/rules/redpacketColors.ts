import { useAppTheme } from '@/foundation/theme/theme';

const light = {
  ground: '#FBDCD2',
  groundSoft: '#FFF4F0',
  text: '#5A2013',
  textSub: '#7A3322',
  flap: '#F7C9BA',
};

/** For the dark theme. */
const dark: typeof light = {
  ground: '#4A2A22',
  groundSoft: '#3A231D',
  text: '#FFE3D8',
  textSub: '#F0BBA8',
  flap: '#5C352B',
};

export const useRedpacketColors = () => (useAppTheme().resolvedScheme === 'dark' ? dark : light);

/** The same in both themes. */
export const sealColors = {
  ground: '#D9482F',
  text: '#FFFFFF',
  shadow: '0 6px 16px rgba(90, 32, 19, 0.28)',
};
export const confettiColors = ['#FFC93C', '#D9482F', '#F47A5C', '#FFE9A8'];
