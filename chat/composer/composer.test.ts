import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { ChatMessage } from '@/platform/im/models/messageModels';

const opened = vi.fn();
vi.mock('@/chat/core/navigateToAiAssistant', () => ({ navigateToAiAssistant: opened }));
const { createComposer } = await import('./composer');

const group = () => createComposer('GROUPg1');
const anna = { userID: 'u1', displayName: 'Anna' };
const message = (change: object) =>
  ({ from: 'u1', nameCard: '', nick: 'Anna', flow: 'in', ...change }) as ChatMessage;

beforeEach(() => {
  opened.mockClear();
});

it('takes a whole name away at one stroke, whatever the phone’s field still reports', () => {
  const composer = group();
  composer.handleComposerTextChange('hi @an');
  composer.mention(anna);
  composer.mention(anna);
  expect(composer.state.get().text).toBe('hi @Anna @Anna ');
  composer.handleComposerTextChange('hi @Anna @Anna');
  composer.handleComposerTextChange('hi @Anna @An');
  const { text, mentions } = composer.state.get();
  expect([text, mentions]).toEqual(['hi @Anna ', [anna]]);
  composer.handleComposerTextChange('hi @Anna @');
  expect(composer.state.get().text).toBe('hi @Anna @');
});

it('begins an answer with the name of whom it is for, once, and takes it back with the answer', () => {
  const composer = group();
  composer.startReply(message({}));
  composer.startReply(message({}));
  expect(composer.state.get()).toMatchObject({ text: '@Anna ', mentions: [anna] });
  composer.clearReply();
  expect(composer.state.get()).toMatchObject({ text: '', mentions: [], replyTo: null });
  composer.startReply(message({ flow: 'out' }));
  expect(composer.state.get().text).toBe('');
});

it('brings a recalled text back behind what is being written, once, with the people named in it', () => {
  const composer = group();
  composer.mention(anna);
  composer.clear();
  composer.handleComposerTextChange('Half a thought ');
  for (let time = 0; time < 2; time += 1) composer.reEdit('@Anna come', ['u1']);
  expect(composer.state.get()).toMatchObject({
    text: 'Half a thought\n@Anna come',
    mentions: [anna],
  });
});

describe('a question to the assistant', () => {
  it.each([
    ['what now @AI ', 'what now', [{ draftPrompt: 'what now' }]],
    ['write to bob@ai ', 'write to bob@ai ', undefined],
  ] as const)('%j leaves %j', (typed, left, request) => {
    const composer = group();
    composer.handleComposerTextChange(typed);
    expect(composer.state.get().text).toBe(left);
    expect(opened.mock.calls[0]).toEqual(request);
  });
});
