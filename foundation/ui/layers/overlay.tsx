import { Fragment, useEffect, useId, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { createStore, useStore } from '@/foundation/flow/store';

const layers = createStore<ReadonlyMap<string, ReactNode>>(new Map());

function without(map: ReadonlyMap<string, ReactNode>, id: string) {
  return new Map([...map].filter(([key]) => key !== id));
}

/** Draws its children over the whole screen, wherever it stands. Touches pass through. */
export function Overlay({ children }: { children: ReactNode }) {
  const id = useId();
  useEffect(() => {
    layers.set((current) => new Map(current).set(id, children));
  }, [id, children]);
  useEffect(() => () => layers.set((current) => without(current, id)), [id]);
  return null;
}

export function OverlayLayer() {
  const open = useStore(layers);
  if (open.size === 0) return null;
  return (
    <View pointerEvents="none" style={styles.layer}>
      {[...open].map(([id, content]) => (
        <Fragment key={id}>{content}</Fragment>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({ layer: { ...StyleSheet.absoluteFill, zIndex: 1000 } });
