import { expect, it } from 'vitest';
import { buildChatConversationID, isSystemImConversation } from './conversationIds';

it.each([
  [' maya ', 'c2c', 'C2Cmaya'],
  ['g1', 'group', 'GROUPg1'],
  ['  ', 'group', ''],
] as const)('the conversation with "%s" (%s) is "%s"', (id, type, conversationID) => {
  expect(buildChatConversationID(id, type)).toBe(conversationID);
});

it.each([
  [' C2Cadministrator ', true],
  ['c2cadministrator', false],
  ['GROUPadministrator', false],
  ['C2CAdministrator', false],
  [undefined, false],
])('%s is where Vorna itself writes: %s', (id, isSystem) => {
  expect(isSystemImConversation(id)).toBe(isSystem);
});
