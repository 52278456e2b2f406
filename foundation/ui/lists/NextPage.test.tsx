import { QueryClient, QueryClientProvider, useInfiniteQuery } from '@tanstack/react-query';
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, it, vi } from 'vitest';
import { loadNextPage, NextPage } from './NextPage';

it('a page that could not be loaded is asked for again by a button, and by nothing else', async () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  const read = vi.fn(async ({ pageParam }: { pageParam: number }) => pageParam);
  let reachEnd = () => {};
  function List() {
    const query = useInfiniteQuery({
      queryKey: ['numbers'],
      queryFn: read,
      initialPageParam: 1,
      getNextPageParam: (last) => last + 1,
      retry: false,
    });
    reachEnd = () => loadNextPage(query);
    return (
      <>
        {query.data?.pages.join()}
        <NextPage query={query} failed="discover.loadPostsFailed" />
      </>
    );
  }
  const page = document.body.appendChild(document.createElement('div'));
  const root = createRoot(page);
  await act(async () =>
    root.render(
      <QueryClientProvider client={new QueryClient()}>
        <List />
      </QueryClientProvider>,
    ),
  );
  await vi.waitFor(() => expect(page.textContent).toBe('1'));

  read.mockRejectedValueOnce(new Error('The train is in a tunnel'));
  await act(async () => reachEnd());
  const retry = await vi.waitFor(() => {
    const button = page.querySelector<HTMLElement>('[role=button]');
    if (!button) throw new Error('No button yet');
    return button;
  });
  await act(async () => reachEnd());
  expect(read).toHaveBeenCalledTimes(2);
  await act(async () => retry.click());
  await vi.waitFor(() => expect(page.textContent).toBe('1,2'));
  await act(async () => root.unmount());
  page.remove();
});
