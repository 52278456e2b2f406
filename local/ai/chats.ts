import { randomUUID } from 'node:crypto';
import { Refusal } from '@/local/api/answers';
import { yieldToOthers } from '@/local/api/turns';
import type { Migration, Store } from '@/local/store/database';
import type { Message, SharedTurn } from './protocol';

export const aiMigrations: readonly Migration[] = [
  {
    name: 'ai/1',
    sql: `
      CREATE TABLE aiChats (
        account INTEGER NOT NULL,
        id TEXT NOT NULL,
        title TEXT NOT NULL,
        createdAt INTEGER NOT NULL,
        messages TEXT NOT NULL,
        PRIMARY KEY (account, id)
      );
      CREATE UNIQUE INDEX aiChatsByTime ON aiChats (account, createdAt);
      CREATE TABLE aiShares (
        id TEXT PRIMARY KEY,
        account INTEGER NOT NULL,
        createdAt INTEGER NOT NULL,
        turns TEXT NOT NULL
      );
      CREATE INDEX aiSharesByAccount ON aiShares (account, createdAt);`,
  },
  {
    name: 'ai: which answers the assistant has written',
    sql: `
      UPDATE aiChats SET messages = (
        SELECT json_group_array(json(iif(value ->> '$.role' = 'assistant',
          json_set(value, '$.isGenuine', json('true')), value)))
        FROM json_each(aiChats.messages));`,
  },
];

/** Beyond these numbers, the eldest chats and shared pages of an account are deleted. */
const MOST_CHATS = 200;
const MOST_SHARES = 200;
const MOST_MESSAGES = 200;
const LONGEST_CHAT = 400_000;
const LONGEST_TITLE = 80;

export type KeptMessage = Omit<Message, 'isEdited'> & {
  id: string;
  /** True for answers written here: phones send whole conversations, and could invent what the assistant said. */
  isGenuine?: boolean;
};

/** Whether the assistant has said these words; a phone that has stopped an answer may have only its beginning. */
const hasSaid = (messages: readonly KeptMessage[], words: string) =>
  messages.some(({ content, isGenuine }) => isGenuine && content.trim().startsWith(words.trim()));

interface ChatRow {
  id: string;
  title: string;
  createdAt: number;
  messages: string;
}

/** The end of a conversation, as much of it as is kept. */
function endOf(messages: readonly KeptMessage[]): KeptMessage[] {
  const kept = messages.slice(-MOST_MESSAGES);
  let length = kept.reduce((sum, { content }) => sum + content.length, 0);
  while (length > LONGEST_CHAT && kept.length > 2) length -= kept.shift()?.content.length ?? 0;
  return kept;
}

const asGenuine = (message: KeptMessage): KeptMessage => ({
  ...message,
  isGenuine: message.role === 'assistant',
});

const summary = ({ id, title, createdAt }: Omit<ChatRow, 'messages'>) => ({
  id,
  title,
  createdAt: new Date(createdAt).toISOString(),
});

export type Chats = ReturnType<typeof createChats>;

/** Chats with the assistant, and shared ones. Each account sees only its own. */
export function createChats(store: Store) {
  const rowOf = (account: number, id: string) =>
    store.get<ChatRow>('SELECT * FROM aiChats WHERE account = ? AND id = ?', account, id);
  const messagesOf = (row: ChatRow) => JSON.parse(row.messages) as KeptMessage[];
  const isAbout = (account: number, id: string, words: string) =>
    !!store.get(
      `SELECT 1 AS found FROM aiChats
       WHERE account = ?1 AND id = ?2
         AND (instr(lower(title), ?3) > 0 OR EXISTS (
           SELECT 1 FROM json_each(aiChats.messages)
           WHERE instr(lower(json_extract(value, '$.content')), ?3) > 0))`,
      ...[account, id, words],
    );
  const write = (account: number, id: string, messages: readonly KeptMessage[]) =>
    store.run(
      'UPDATE aiChats SET messages = ? WHERE account = ? AND id = ?',
      ...[JSON.stringify(endOf(messages)), account, id],
    );
  /** Counts a text against the account's disk quota, less the size of `before`, which it replaces. */
  const inRoom = (account: number, text: string, before = '') => {
    const growth = Buffer.byteLength(text) - Buffer.byteLength(before);
    store.diskQuota.take(`assistant ${account}`, Math.max(growth, 0));
    return text;
  };

  return {
    /**
     * Keeps a conversation with its newest question. One that has gone on elsewhere meanwhile is not
     * overwritten: only an edit may leave questions out.
     */
    storeQuestion(
      account: number,
      id: string,
      sent: readonly Message[],
      title: string,
    ): KeptMessage[] {
      const messages: KeptMessage[] = sent.map(({ isEdited: _isEdited, ...message }) => ({
        ...message,
        id: message.id ?? randomUUID(),
      }));
      return store.transaction(() => {
        const known = rowOf(account, id);
        const before = known ? messagesOf(known) : [];
        for (const message of messages) {
          if (message.role !== 'assistant') continue;
          message.isGenuine = message.content.trim() !== '' && hasSaid(before, message.content);
        }
        if (known) {
          const isEdit = sent.some(({ isEdited }) => isEdited);
          const ids = new Set(messages.map((message) => message.id));
          const isMissing = ({ role, id: one }: KeptMessage) => role === 'user' && !ids.has(one);
          if (!isEdit && before.some(isMissing)) {
            throw new Refusal(409, ['This chat has gone on elsewhere', '这个对话已在其他地方继续']);
          }
          inRoom(account, JSON.stringify(endOf(messages)), known.messages);
          write(account, id, messages);
          return messages;
        }
        const newest = store.get<{ at: number | null }>(
          'SELECT max(createdAt) AS at FROM aiChats WHERE account = ?',
          account,
        );
        store.run(
          'INSERT INTO aiChats (account, id, title, createdAt, messages) VALUES (?, ?, ?, ?, ?)',
          ...[account, id, title.slice(0, LONGEST_TITLE)],
          // Pages of the list begin at a creation time: no two chats may share one.
          Math.max(Date.now(), (newest?.at ?? 0) + 1),
          inRoom(account, JSON.stringify(endOf(messages))),
        );
        store.run(
          `DELETE FROM aiChats WHERE account = ?1 AND createdAt <=
             (SELECT createdAt FROM aiChats WHERE account = ?1
              ORDER BY createdAt DESC LIMIT 1 OFFSET ?2)`,
          ...[account, MOST_CHATS],
        );
        return messages;
      });
    },

    /** Stores a seeded chat of an earlier day. */
    remember(account: number, title: string, createdAt: number, messages: readonly KeptMessage[]) {
      store.run(
        'INSERT INTO aiChats (account, id, title, createdAt, messages) VALUES (?, ?, ?, ?, ?)',
        ...[account, randomUUID(), title, createdAt, JSON.stringify(messages.map(asGenuine))],
      );
    },

    /** Stores an answer, finished or not, unless the chat has gone on or is gone. */
    storeAnswer(account: number, id: string, question: string, content: string): void {
      if (content.trim() === '') return;
      store.transaction(() => {
        const row = rowOf(account, id);
        const messages = row ? messagesOf(row) : [];
        if (messages.at(-1)?.id !== question) return;
        const answer = { id: randomUUID(), role: 'assistant' as const, content, isGenuine: true };
        write(account, id, [...messages, { ...answer, experimental_attachments: [] }]);
      });
    },

    /** Newest first; `before` is the time of the last one that is listed already. */
    async list(
      account: number,
      { words = '', before, limit }: { words?: string; before?: number; limit: number },
    ) {
      const all = store.all<ChatRow>(
        `SELECT id, title, createdAt FROM aiChats
         WHERE account = ? AND createdAt < ? ORDER BY createdAt DESC`,
        ...[account, before ?? Number.MAX_SAFE_INTEGER],
      );
      const found: ChatRow[] = [];
      for (const chat of all) {
        if (found.length > limit) break;
        // Chats may be long: others get their turn between two, however many search at once.
        if (words) await yieldToOthers();
        if (words === '' || isAbout(account, chat.id, words.toLowerCase())) found.push(chat);
      }
      return { chats: found.slice(0, limit).map(summary), hasMore: found.length > limit };
    },

    detail(account: number, id: string) {
      const row = rowOf(account, id);
      return row && { ...summary(row), messages: messagesOf(row) };
    },

    remove(account: number, id: string): void {
      store.run('DELETE FROM aiChats WHERE account = ? AND id = ?', account, id);
    },

    /** Whether the assistant has said all of this in a chat. */
    hasSaidAll(account: number, id: string, answers: readonly string[]): boolean {
      const row = rowOf(account, id);
      const messages = row ? messagesOf(row) : [];
      return answers.every((answer) => hasSaid(messages, answer));
    },

    hasQuestion(account: number, id: string, message: string): boolean {
      const row = rowOf(account, id);
      return Boolean(
        row && messagesOf(row).some(({ id: one, role }) => one === message && role === 'user'),
      );
    },

    /** Drops what follows a message; false when that is not there. */
    deleteTrailingMessages(account: number, id: string, message: string): boolean {
      const row = rowOf(account, id);
      const messages = row ? messagesOf(row) : [];
      const at = messages.findIndex(({ id: one }) => one === message);
      if (at >= 0) write(account, id, messages.slice(0, at + 1));
      return at >= 0;
    },

    share(account: number, turns: readonly SharedTurn[]): string {
      // Anybody with the address can read a shared chat, so nobody may guess it.
      const id = randomUUID().replaceAll('-', '');
      store.run(
        'INSERT INTO aiShares (id, account, createdAt, turns) VALUES (?, ?, ?, ?)',
        ...[id, account, Date.now(), inRoom(account, JSON.stringify(turns))],
      );
      store.run(
        `DELETE FROM aiShares WHERE account = ?1 AND id NOT IN
           (SELECT id FROM aiShares WHERE account = ?1 ORDER BY createdAt DESC, rowid DESC LIMIT ?2)`,
        ...[account, MOST_SHARES],
      );
      return id;
    },

    sharerOf: (id: string): number | undefined =>
      store.get<{ account: number }>('SELECT account FROM aiShares WHERE id = ?', id)?.account,
    shared(id: string): SharedTurn[] {
      const row = store.get<{ turns: string }>('SELECT turns FROM aiShares WHERE id = ?', id);
      return row ? (JSON.parse(row.turns) as SharedTurn[]) : [];
    },

    forget(account: number): void {
      store.run('DELETE FROM aiChats WHERE account = ?', account);
      store.run('DELETE FROM aiShares WHERE account = ?', account);
    },
  };
}
