import { keepPreviousData, useInfiniteQuery } from '@tanstack/react-query';
import { useDebouncedValue } from '@/foundation/flow/useDebouncedValue';
import { useTexts } from '@/foundation/i18n/texts';
import { loadNextPage } from '@/foundation/ui/lists/NextPage';
import { searchChat } from './searchChat';

/** Short enough for the first hits to follow the hand. */
const TYPING_PAUSE_MS = 150;

/** Finds a word in one chat, or in all of them, while it is being typed. */
export function useChatSearch(typed: string, conversationID?: string) {
  const t = useTexts();
  const word = typed.trim();
  const settled = useDebouncedValue(word, TYPING_PAUSE_MS);
  const search = useInfiniteQuery({
    queryKey: ['chatSearch', conversationID, settled],
    queryFn: ({ pageParam }) => searchChat({ conversationID, word: settled, cursor: pageParam }, t),
    initialPageParam: '0',
    getNextPageParam: ({ next }) => next,
    enabled: settled !== '',
    // The results of the last word stay until the new ones are there.
    placeholderData: keepPreviousData,
    retry: false,
    // New messages may have come since.
    gcTime: 0,
  });
  const found = search.data?.pages.flatMap(({ messages }) => messages) ?? [];
  return {
    word,
    /** The word that the hits were looked for with. */
    settled,
    // New messages move the pages, so a result may stand on two of them.
    hits: word === '' ? [] : [...new Map(found.map((hit) => [hit.ID, hit])).values()],
    isSearching: word !== '' && (word !== settled || search.isFetching),
    isSearchingMore: search.isFetchingNextPage,
    hasFailed: search.isError,
    again: () => void (search.isFetchNextPageError ? search.fetchNextPage() : search.refetch()),
    more: () => loadNextPage(search),
  };
}
export type ChatSearch = ReturnType<typeof useChatSearch>;
