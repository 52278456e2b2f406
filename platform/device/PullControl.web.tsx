import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { ActivityIndicator, View, type RefreshControlProps } from 'react-native';
import { hearPulls } from './pulls.web';

const SIZE = 40;
/** In px below the upper edge: where the mark rests while the list is read, and how far it can be drawn. */
const REST = 16;
const LOWEST = 40;
/** The mark follows at half the speed of the finger. */
const FOLLOWS = 0.5;

/** A round mark that comes down over a list, which is read again when it is let go low enough. */
export function PullControl(props: RefreshControlProps) {
  const { refreshing, onRefresh, colors, progressBackgroundColor, style, children } = props;
  const color = colors?.[0];
  const mark = useRef<HTMLDivElement>(null);
  const [down, setDown] = useState(0);
  const top = down > 0 ? Math.min(LOWEST, down * FOLLOWS - SIZE) : refreshing ? REST : -SIZE;

  const letGo = useEffectEvent(() => {
    setDown(0);
    if (top >= REST && !refreshing) onRefresh?.();
  });
  // A scroll view stands in it, beside the mark; a long list draws the mark among its own.
  const isAround = children !== undefined;
  useEffect(() => {
    const list = isAround ? mark.current?.previousElementSibling : mark.current?.parentElement;
    if (!(list instanceof HTMLElement)) return undefined;
    return hearPulls(list, { onMove: setDown, onEnd: () => letGo() });
  }, [isAround]);

  const drawn = (
    <div
      ref={mark}
      style={{
        position: isAround ? 'absolute' : 'sticky',
        top: 0,
        left: 0,
        right: 0,
        height: 0,
        zIndex: 1,
        pointerEvents: 'none',
      }}
    >
      <div
        aria-hidden={!refreshing}
        style={{
          width: SIZE,
          height: SIZE,
          margin: '0 auto',
          display: 'grid',
          placeItems: 'center',
          borderRadius: SIZE / 2,
          background: String(progressBackgroundColor),
          boxShadow: '0 2px 10px rgba(0, 0, 0, 0.14)',
          transform: `translateY(${top}px) rotate(${down}deg)`,
          transition: down > 0 ? undefined : 'transform 200ms, visibility 200ms',
          visibility: top > -SIZE ? 'visible' : 'hidden',
        }}
      >
        <ActivityIndicator animating={refreshing} hidesWhenStopped={false} color={color} />
      </div>
    </div>
  );
  return isAround ? (
    <View style={style}>
      {children}
      {drawn}
    </View>
  ) : (
    drawn
  );
}
