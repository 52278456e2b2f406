import { randomUUID } from 'node:crypto';
import type { Store } from '@/local/store/database';
import { createChats } from './chats';
import { answerFromHelp } from './help';

const HOUR_MS = 3_600_000;

/** Questions that a seeded person has asked the assistant, and how many hours ago. */
const PAST = [
  { hoursAgo: 3, questions: ['How do I undo a message?', 'Thanks!'] },
  { hoursAgo: 30, questions: ['什么是链上身份？', '什么是私钥？'] },
  { hoursAgo: 100, questions: ['How do I send a red packet?', 'Money back from a red packet'] },
];

/** Gives an account a past with the assistant. */
export function writePastChats(store: Store, account: number): void {
  const chats = createChats(store);
  for (const { hoursAgo, questions } of PAST) {
    const said = questions.flatMap((question) => [
      { role: 'user' as const, content: question },
      { role: 'assistant' as const, content: answerFromHelp(question) },
    ]);
    const messages = said.map((one) => ({
      ...one,
      id: randomUUID(),
      experimental_attachments: [],
    }));
    chats.remember(account, questions[0] ?? '', Date.now() - hoursAgo * HOUR_MS, messages);
  }
}
