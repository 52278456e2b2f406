/*
 * Shows the gifts of a live in a sheet, on pages to swipe through. Opening the list starts a
 * refresh that fills the gift store, and the gifts are read from that store, not from the query's
 * result. The flattened list is cut into pages of cells, which share one selection. A gift leaves
 * through onGiftSelect when its send button is pressed, and the sheet stays open until the caller
 * hides it.
 */
import { useQuery } from '@tanstack/react-query';
import { useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { liveKey } from '@/foundation/api/live/liveCalls';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { Sheet } from '@/foundation/ui/layers/Sheet';
import { SheetAction } from '@/foundation/ui/layers/SheetAction';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { Loaded } from '@/foundation/ui/page/Loaded';
import { Tappable } from '@/foundation/ui/Tappable';
import type { LiveGift } from '@/platform/liveRooms/records';
import { runLiveOperation } from '@/live/seated/stores/runLiveOperation';
import { refreshUsableGifts, useGiftState } from '@/live/seated/stores/giftState';
import { GiftCell } from './GiftCell';

export interface GiftPickerProps {
  visible: boolean;
  liveID: string;
  onClose(): void;
  /**
   * Called when a gift is to be sent, not when it is merely marked in the grid.
   */
  onGiftSelect(gift: LiveGift): void;
  onRecharge(): void;
}

/** The gifts that a viewer can send. */
export function GiftPicker({ visible, onClose, onRecharge, ...props }: GiftPickerProps) {
  const t = useTexts();
  return (
    <Sheet
      visible={visible}
      onClose={onClose}
      title={t('seated.gift.title')}
      right={<SheetAction isMain label={t('seated.gift.recharge')} onPress={onRecharge} />}
    >
      <View style={styles.gifts}>
        <Gifts {...props} />
      </View>
    </Sheet>
  );
}

/**
 * Two rows of four, since a cell is a quarter of the page wide.
 */
const ON_A_PAGE = 8;

type GiftsProps = Pick<GiftPickerProps, 'liveID' | 'onGiftSelect'>;

function Gifts({ liveID, onGiftSelect }: GiftsProps) {
  const t = useTexts();
  const { usableGifts } = useGiftState(liveID);
  // The query just tells whether the refresh has succeeded or failed. With both times at 0 its
  // result isn't kept, so the next time the list is mounted the gifts are read anew.
  const {
    data: isRead,
    error,
    refetch,
  } = useQuery({
    queryKey: [...liveKey, 'gifts', liveID],
    // Gives true because React Query needs a defined value to count as data.
    queryFn: () => runLiveOperation(refreshUsableGifts, { liveID }).then(() => true),
    staleTime: 0,
    gcTime: 0,
  });
  // An entry is either a group with a giftList or a gift by itself. A group of A and B followed by
  // a single C becomes A, B, C.
  const gifts = usableGifts.flatMap((one) => ('giftList' in one ? one.giftList : one));
  // Gifts already in the store are shown at once, even while the refresh runs. An empty list
  // counts as data just after a successful refresh; before that it is undefined, so the empty
  // state doesn't appear too early.
  return (
    <Loaded
      query={{ data: isRead || gifts.length > 0 ? gifts : undefined, error, refetch }}
      failed="seated.toast.refreshFailed"
      empty={<EmptyState icon="gift-outline" title={t('seated.gift.noGifts')} />}
    >
      {(shown) => <Pages gifts={shown} onGiftSelect={onGiftSelect} />}
    </Loaded>
  );
}

interface PagesProps extends Pick<GiftPickerProps, 'onGiftSelect'> {
  gifts: readonly LiveGift[];
}

function Pages({ gifts, onGiftSelect }: PagesProps) {
  // Compared by giftID, so the selection survives a refresh that brings new objects for the same
  // gifts.
  const [selected, setSelected] = useState<LiveGift | null>(null);
  const [page, setPage] = useState(0);
  // Unknown until the first layout. Each page needs it as its own width, so that paging stops
  // exactly at a page.
  const [width, setWidth] = useState(0);
  const pages = useRef<ScrollView>(null);
  // Nine gifts make two pages, the second with one gift. Up to eight fit on one page, and the dots
  // are left out.
  const count = Math.ceil(gifts.length / ON_A_PAGE);
  return (
    <>
      <ScrollView
        ref={pages}
        horizontal
        pagingEnabled
        showsHorizontalScrollIndicator={false}
        onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
        scrollEventThrottle={50}
        onScroll={({ nativeEvent }) => {
          // Rounding changes the page halfway: at a width of 360, an offset of 170 gives page 0
          // and one of 200 gives page 1. Before the layout the width is 0 and can't be divided by.
          if (width > 0) setPage(Math.round(nativeEvent.contentOffset.x / width));
        }}
      >
        {Array.from({ length: count }, (_, at) => (
          <View key={at} style={[styles.page, { width }]}>
            {gifts.slice(at * ON_A_PAGE, (at + 1) * ON_A_PAGE).map((gift) => (
              <GiftCell
                key={gift.giftID}
                gift={gift}
                isSelected={gift.giftID === selected?.giftID}
                onSelect={() => setSelected(gift)}
                onSend={() => {
                  // Clears the selection first, so another gift, even the same one, has to be
                  // selected again before it is sent.
                  setSelected(null);
                  onGiftSelect(gift);
                }}
              />
            ))}
          </View>
        ))}
      </ScrollView>
      {count > 1 && (
        <Dots
          count={count}
          page={page}
          onPress={() => pages.current?.scrollTo({ x: ((page + 1) % count) * width })}
        />
      )}
    </>
  );
}

interface DotsProps {
  count: number;
  page: number;
  /** For users who can't swipe: shows the next page, and after the last one the first. */
  onPress(): void;
}

/**
 * The whole row of dots is one button. Pages count from 0, so the label adds 1: the first of three
 * reads "1 / 3". From the last, (2 + 1) % 3 leads back to 0.
 */
function Dots({ count, page, onPress }: DotsProps) {
  const { v9 } = useAppTheme().theme;
  return (
    <Tappable aria-label={`${page + 1} / ${count}`} onPress={onPress} style={styles.dots}>
      {Array.from({ length: count }, (_, at) => (
        <View
          key={at}
          style={[
            styles.dot,
            { backgroundColor: v9.textSub },
            at === page && [styles.current, { backgroundColor: v9.brand }],
          ]}
        />
      ))}
    </Tappable>
  );
}

/**
 * The height of 282 is the sum of two rows of cells at 115, the gap of 8 between them and the dots
 * at 44. Changing any of these means changing it too.
 */
const styles = StyleSheet.create({
  // A fixed height, so that the sheet doesn't jump when the gifts are loaded.
  gifts: { height: 282, justifyContent: 'center' },
  page: { flexDirection: 'row', flexWrap: 'wrap', alignContent: 'flex-start', rowGap: 8 },
  dots: {
    height: 44,
    alignSelf: 'center',
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    minWidth: 88,
  },
  dot: { width: 6, height: 6, borderRadius: 3 },
  current: { width: 16 },
});
