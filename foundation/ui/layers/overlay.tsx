import { useEffect, useId, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { createStore, useStore } from '@/foundation/flow/store';

interface OverlayProps {
  /** Its buttons can be pressed. Touches beside them reach the page below. */
  takesTouches?: boolean;
  children: ReactNode;
}

const layers = createStore<ReadonlyMap<string, OverlayProps>>(new Map());

function without(map: ReadonlyMap<string, OverlayProps>, id: string) {
  return new Map([...map].filter(([key]) => key !== id));
}

/** Draws its children over the whole screen, wherever it stands. */
export function Overlay({ takesTouches = false, children }: OverlayProps) {
  const id = useId();
  useEffect(() => {
    layers.set((current) => new Map(current).set(id, { takesTouches, children }));
  }, [id, takesTouches, children]);
  useEffect(() => () => layers.set((current) => without(current, id)), [id]);
  return null;
}

export function OverlayLayer() {
  const open = useStore(layers);
  if (open.size === 0) return null;
  return (
    <View pointerEvents="box-none" style={styles.layer}>
      {[...open].map(([id, { takesTouches, children }]) => (
        <View
          key={id}
          pointerEvents={takesTouches ? 'box-none' : 'none'}
          style={StyleSheet.absoluteFill}
        >
          {children}
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({ layer: { ...StyleSheet.absoluteFill, zIndex: 1000 } });
