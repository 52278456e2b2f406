import * as z from 'zod/mini';
import { isRecord, type UnknownRecord } from '@/foundation/api/records';

/** A reader for untrusted data: a server's answer, a stored record, a message or a link. */
export type Schema<T> = z.ZodMiniType<T>;

/** The data as the schema reads it; undefined when it doesn't fit. */
export function readAs<T>(schema: Schema<T>, data: unknown): T | undefined {
  const read = schema.safeParse(data);
  return read.success ? read.data : undefined;
}

// Readers for fields of a server's answer: a missing or wrong value reads as the default.
export const text = z.catch(z.string(), '');
export const maybeText = z.catch(z.nullable(z.string().check(z.regex(/\S/))), null);
export const flag = z.catch(z.boolean(), false);
export const count = z.catch(z.number().check(z.nonnegative()), 0);
export const maybeNumber = z.catch(z.nullable(z.number()), null);

/** An id as servers like to send it, text or number; one is needed. */
export const id = z.pipe(
  z.union([z.string(), z.number()]),
  z.pipe(
    z.transform((value: string | number) => String(value).trim()),
    z.string().check(z.minLength(1)),
  ),
);

/** An id that may be missing. */
export const maybeId = z.catch(z.optional(id), undefined);

/** Text or a number, such as an amount of money, as text. */
export const textOrNumber = z.catch(id, '');
export const maybeTextOrNumber = z.catch(z.nullable(id), null);

/** Any value, for callers that read it themselves. */
export const anyValue = z.catch(z.unknown(), undefined);

/** A text that isn't blank; required. */
export const filledText = z.string().check(z.regex(/\S/));

/** Any record, for callers that read it themselves. */
export const anyRecord: Schema<UnknownRecord> = z.catch(z.record(z.string(), z.unknown()), {});

/** Leaves out unreadable items; a missing list is an empty one. */
export const listOf = <T>(item: Schema<T>): Schema<T[]> =>
  z.catch(
    z.pipe(
      z.array(z.unknown()),
      z.transform((sent) =>
        sent.flatMap((one) => {
          const read = item.safeParse(one);
          return read.success ? [read.data] : [];
        }),
      ),
    ),
    () => [],
  ) as Schema<T[]>;

const isFilled = (value: unknown) =>
  value !== undefined && value !== null && !(typeof value === 'string' && value.trim() === '');

/** For a field that goes by several names: the first of them that is filled counts. */
export const withAliases = <T>(
  names: Record<string, readonly string[]>,
  schema: Schema<T>,
): Schema<T> =>
  z.pipe(
    z.pipe(
      z.unknown(),
      z.transform((value) => {
        if (!isRecord(value)) return value;
        const found = Object.entries(names).map(([field, others]) => [
          field,
          [field, ...others].map((name) => value[name]).find(isFilled),
        ]);
        return { ...value, ...Object.fromEntries(found) };
      }),
    ),
    schema,
  ) as Schema<T>;

/** A schema whose result is converted by `make`. */
export const transformed = <From, T>(schema: Schema<From>, make: (from: From) => T): Schema<T> =>
  z.pipe(schema, z.transform(make)) as Schema<T>;
