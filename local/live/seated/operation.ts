import { z } from 'zod';
import { isMuted, type Accounts } from '@/local/accounts/accounts';
import { refuseOperation } from './refuseOperation';

/** A call that signed-in users can make; it checks its parameters itself. */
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
/** How many seconds a request waits for its answer. */
export const timeoutSeconds = z.number().min(1).max(60).default(30);

/** Refuses people who are muted by moderation. */
export function requireUnmuted(accounts: Accounts, user: string): void {
  const account = accounts.byImUserId(user);
  if (!account || isMuted(account)) refuseOperation('muted');
}
