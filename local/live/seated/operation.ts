import { z } from 'zod';
import { isMuted, type Accounts } from '@/local/accounts/accounts';
import { refuseOperation } from './refuseOperation';

/** Answers a question of somebody who is signed in; what it is about has been checked. */
export type Operation = (user: string, params: unknown) => unknown;

export const operation =
  <Form extends z.ZodType>(
    form: Form,
    act: (user: string, params: z.infer<Form>) => unknown,
  ): Operation =>
  (user, params) =>
    act(user, form.parse(params));

export const nothing = z.object({});
export const id = z.string().min(1).max(80);
export const aboutPerson = z.object({ userID: id });
/** In seconds, as long as somebody waits for an answer. */
export const timeoutSeconds = z.number().min(1).max(60).default(30);

/** Whoever is muted everywhere is neither read nor heard here. */
export function requireVoice(accounts: Accounts, user: string): void {
  const account = accounts.byImUserId(user);
  if (!account || isMuted(account)) refuseOperation('muted');
}
