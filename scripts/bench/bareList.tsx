import { LegendList } from '@legendapp/list/react-native';
import { useEffect, useState } from 'react';
import { createRoot } from 'react-dom/client';
import { Pressable, Text, View } from 'react-native';

/** Plain rows of the given heights, which show the cost of the list component alone. */
function Page({ heights, count }: { heights: readonly number[]; count: number }) {
  const [isOpen, setOpen] = useState(false);
  const [rows] = useState(() => Array.from({ length: count }, (_, at) => at));
  useEffect(() => {
    document.title = 'ready';
  }, []);
  return (
    <View style={{ position: 'absolute', top: 0, bottom: 0, left: 0, right: 0 }}>
      <Pressable role="button" onPress={() => setOpen(true)} style={{ height: 56 }}>
        <Text>Open</Text>
      </Pressable>
      {isOpen && (
        <LegendList
          data={rows}
          keyExtractor={String}
          estimatedItemSize={64}
          renderItem={({ item }) => (
            <View style={{ height: heights[item % heights.length] }}>
              <Text>{`Row ${item + 1}`}</Text>
            </View>
          )}
          initialScrollAtEnd
          maintainVisibleContentPosition
          style={{ flex: 1 }}
        />
      )}
    </View>
  );
}

const { heights, count } = globalThis as unknown as { heights: number[]; count: number };
const root = document.getElementById('root');
if (root) createRoot(root).render(<Page heights={heights} count={count} />);
