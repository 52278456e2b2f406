import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { createElement, useEffect } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, it, vi } from 'vitest';
import { wordsOfMessage } from '@/chat/kinds/kindTable';
import { t } from '@/foundation/i18n/texts';
import type { IMChat } from '@/platform/im/client/chat.types';
import { TUILogin } from '@/platform/im/login';
import type { IMMessage } from '@/platform/im/models/messages';
import { matchedText } from './matchedText';
import { searchChat } from './searchChat';
import { useChatSearch } from './useChatSearch';

it.each([
  ['See you at Seven', 'seven', ['See you at ', 'Seven', '']],
  [`${'far '.repeat(20)}away\nfrom here`, 'AWAY', [`…${'far '.repeat(6)}`, 'away', ' from here']],
  ['[Image]', 'x', ['[Image]', '', '']],
])('cuts %j around "%s"', (text, word, pieces) => {
  expect(matchedText(text, word)).toEqual(pieces);
});

const said = (ID: string, type: string, payload: object) => ({ ID, type, payload }) as IMMessage;
const pages = [
  [said('3', 'TIMTextElem', { text: 'An image of it' }), said('4', 'TIMImageElem', {})],
  [said('1', 'TIMTextElem', { text: 'no' }), said('2', 'TIMTextElem', { text: 'IMAGE' })],
];

function serviceThat(searchCloudMessages: () => Promise<unknown>) {
  const getMessageList = vi.fn(async ({ nextReqMessageID }: { nextReqMessageID?: string }) => {
    const at = Number(nextReqMessageID ?? 0);
    const next = at + 1 < pages.length ? String(at + 1) : '';
    return { data: { messageList: pages[at], nextReqMessageID: next, isCompleted: next === '' } };
  });
  const chat = { isReady: () => true, searchCloudMessages, getMessageList };
  vi.spyOn(TUILogin, 'getContext').mockReturnValue({ chat: chat as unknown as IMChat });
  return getMessageList;
}
const search = (cursor: string) =>
  searchChat({ conversationID: 'C2Cleo', word: 'image', cursor }, t);

it('reads the history when the service can not search, newest first, kinds included', async () => {
  serviceThat(() => Promise.reject(new Error('no')));
  const { messages, next } = await search('0');
  expect([messages.map(({ ID }) => ID), next]).toEqual([['4', '3', '2'], undefined]);
  await expect(search('100')).rejects.toThrow('no');
});

it('takes an empty answer of the service for an answer', async () => {
  const getMessageList = serviceThat(async () => ({
    data: { totalCount: 0, searchResultList: [] },
  }));
  expect((await search('0')).messages).toEqual([]);
  expect(getMessageList).not.toHaveBeenCalled();
});

it.each([
  ['TIM_TEXT_ELEM', 'An image'],
  ['TIM_VIDEO_ELEM', '[Video]'],
  [3, '[Image]'],
  ['TIM_CUSTOM_ELEM', '[System Message]'],
  ['TIMNewElem', ''],
  [{ toString: 1 }, ''],
])('shows a result of type %j', async (type, words) => {
  const payload = type === 'TIM_TEXT_ELEM' ? { text: 'An image' } : undefined;
  const hit = { ID: '1', type, payload };
  serviceThat(async () => ({ data: { searchResultList: [{ messageList: [hit] }] } }));
  const [found] = (await search('0')).messages;
  expect(found && wordsOfMessage(found, t)).toBe(words);
});

it('names the people whom the results leave nameless', async () => {
  const hit = {
    ...said('1', 'TIMTextElem', { text: 'image' }),
    from: 'leo',
    nameCard: '',
    nick: '',
  };
  serviceThat(async () => ({ data: { searchResultList: [{ messageList: [hit] }], cursor: '0' } }));
  const getUserProfile = async () => ({
    data: [{ userID: 'leo', nick: 'Leo', avatar: 'leo.png' }],
  });
  Object.assign(TUILogin.getContext().chat ?? {}, { getUserProfile });
  let found: IMMessage[] = [];
  function Search() {
    const { hits } = useChatSearch('image', 'C2Cleo');
    useEffect(() => void (found = hits));
    return null;
  }
  const root = createRoot(document.createElement('div'));
  const client = new QueryClient();
  root.render(createElement(QueryClientProvider, { client }, createElement(Search)));
  await expect.poll(() => found).toMatchObject([{ nick: 'Leo', avatar: 'leo.png' }]);
  root.unmount();
});
