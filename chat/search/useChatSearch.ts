import { keepPreviousData, useInfiniteQuery, useQuery } from '@tanstack/react-query';
import { useDebouncedValue } from '@/foundation/flow/useDebouncedValue';
import { useTexts } from '@/foundation/i18n/texts';
import { loadNextPage } from '@/foundation/ui/lists/NextPage';
import type { IMMessage } from '@/platform/im/models/messages';
import { findSenders, searchChat } from './searchChat';

/** Short enough for the first hits to follow the hand. */
const TYPING_PAUSE_MS = 150;

/** Some services name nobody in their results: those are looked up, and until then their ids stand there. */
function useNamedSenders(hits: IMMessage[]): IMMessage[] {
  const isNameless = ({ nameCard, nick }: IMMessage) => !nameCard && !nick;
  const nameless = [...new Set(hits.filter(isNameless).map(({ from }) => from))];
  const { data: people } = useQuery({
    queryKey: ['chatSenders', nameless],
    queryFn: () => findSenders(nameless),
    enabled: nameless.length > 0,
    placeholderData: keepPreviousData,
  });
  return hits.map((hit) => {
    const person = isNameless(hit) && people?.get(hit.from);
    return person ? { ...hit, nick: person.nick, avatar: hit.avatar || person.avatar } : hit;
  });
}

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
  // New messages move the pages, so a result may stand on two of them.
  const hits = useNamedSenders([...new Map(found.map((hit) => [hit.ID, hit])).values()]);
  return {
    word,
    /** The word that the hits were looked for with. */
    settled,
    hits: word === '' ? [] : hits,
    isSearching: word !== '' && (word !== settled || search.isFetching),
    isSearchingMore: search.isFetchingNextPage,
    hasFailed: search.isError,
    again: () => void (search.isFetchNextPageError ? search.fetchNextPage() : search.refetch()),
    more: () => loadNextPage(search),
  };
}
export type ChatSearch = ReturnType<typeof useChatSearch>;
