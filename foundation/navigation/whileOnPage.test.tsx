import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { beforeEach, expect, it, vi } from 'vitest';
import { closeUserProfile, onShowUserInfo } from '@/foundation/people/profileLayer';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import type { AuthData } from '@/foundation/session/session.types';
import { useOpenLayer } from '@/foundation/ui/layers/openLayers';
import { StoreName } from '@/platform/im/constants';
import { TUIStore } from '@/platform/im/engine';
import { whileOnPage } from './whileOnPage';

const page = vi.hoisted(() => ({ name: 'Chat', key: 'chat-1' }));
vi.mock('./navigationRef', () => ({
  navigationRef: { isReady: () => true, getCurrentRoute: () => ({ ...page }) },
}));

function Sheet({ isOpen }: { isOpen: boolean }) {
  useOpenLayer(isOpen, () => undefined);
  return null;
}

const signIn = (userId: string) => {
  currentAuthRef.current = { im: { userId } } as AuthData;
};
const openChat = (ID: string) => TUIStore.update(StoreName.CONV, 'currentConversationID', ID);
let draw: (isSheetOpen: boolean) => Promise<void>;

beforeEach(async () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  const root = createRoot(document.createElement('div'));
  draw = (isOpen) => act(async () => root.render(<Sheet isOpen={isOpen} />));
  page.key = 'chat-1';
  signIn('maya');
  openChat('C2Cleo');
  onShowUserInfo({ userID: 'leo' });
  await draw(false);
  return () => act(async () => root.unmount());
});

it.each<[string, () => unknown]>([
  ['another page', () => (page.key = 'wallet-1')],
  ['another chat on the same page', () => openChat('C2Ctom')],
  ['the card of somebody else', () => onShowUserInfo({ userID: 'tom' })],
  ['no card any more', closeUserProfile],
  ['a sheet above', () => draw(true)],
  ['another account', () => signIn('tom')],
])('knows that somebody has gone on to %s', async (_where, goOn) => {
  const isThere = whileOnPage();
  expect(isThere()).toBe(true);
  await goOn();
  expect(isThere()).toBe(false);
});

it('counts nobody as gone who closes what they began it in', async () => {
  await draw(true);
  const isThere = whileOnPage();
  await draw(false);
  expect(isThere()).toBe(true);
});
