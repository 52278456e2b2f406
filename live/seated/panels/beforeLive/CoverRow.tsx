/*
 * Shows the chosen cover in a row and opens a sheet with a grid of all covers to change it. The
 * choice lives with the caller as a plain address, and the row just keeps whether its sheet is
 * open. Pressing a cover reports its address and closes the sheet in the same step, so there is
 * nothing to confirm.
 */
import { Image } from 'expo-image';
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { Sheet } from '@/foundation/ui/layers/Sheet';
import { ListRow } from '@/foundation/ui/ListRow';
import { Tappable } from '@/foundation/ui/Tappable';
import { COVERS } from './covers';

interface CoverRowProps {
  /**
   * Empty while nothing is chosen: the row then shows no picture and no cover in the grid is
   * checked. A cover counts as chosen if its address equals this one, so an address that isn't
   * among COVERS also leaves the grid unchecked.
   */
  url: string;
  onChoose(url: string): void;
}

/** The picture under which the live stands in the list. */
export function CoverRow({ url, onChoose }: CoverRowProps) {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const [isChoosing, setChoosing] = useState(false);
  return (
    <>
      <ListRow
        title={t('seated.beforeLive.cover')}
        right={
          url ? (
            <Image aria-hidden source={url} contentFit="cover" style={styles.chosen} />
          ) : undefined
        }
        chevron
        onPress={() => setChoosing(true)}
      />
      <Sheet
        visible={isChoosing}
        onClose={() => setChoosing(false)}
        title={t('seated.beforeLive.cover')}
      >
        <ScrollView showsVerticalScrollIndicator={false} style={styles.scroll}>
          <View role="radiogroup" style={styles.grid}>
            {COVERS.map((cover) => (
              <Tappable
                key={cover.name}
                role="radio"
                aria-label={cover.name}
                aria-checked={cover.url === url}
                onPress={() => {
                  // Pressing the cover that is already chosen reports it again and closes the
                  // sheet too.
                  onChoose(cover.url);
                  setChoosing(false);
                }}
                style={[styles.cell, cover.url === url && { borderColor: v9.brandDeep }]}
              >
                <Image source={cover.url} contentFit="cover" style={styles.cover} />
              </Tappable>
            ))}
          </View>
        </ScrollView>
      </Sheet>
    </>
  );
}

const styles = StyleSheet.create({
  chosen: { width: 28, height: 36, marginVertical: -6, borderRadius: 6 },
  scroll: { flexGrow: 0, flexShrink: 1 },
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
  cell: {
    flexGrow: 1,
    flexBasis: '30%',
    aspectRatio: 1 / 1.15,
    padding: 2,
    borderRadius: 14,
    borderWidth: 2,
    borderColor: 'transparent',
  },
  cover: { flex: 1, borderRadius: 10 },
});
