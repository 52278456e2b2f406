import * as z from 'zod/mini';
import type { QueryPersister } from '@tanstack/react-query';
import {
  storedQueryPersister,
  storedAnswerSchema,
  type KeptAnswer,
} from '@/foundation/query/lastKnown';
import { socialPostPage } from '@/foundation/api/social/posts';
import { accountRecord, recordBy, type StoredRecord } from '@/foundation/storage/storedRecord';
import { withAccount } from '@/foundation/session/perAccount';
import type { SocialCursorPage } from '@/foundation/api/social/socialCalls';
import type { SocialPost } from '@/foundation/api/social/posts.types';
import type { Cursor, PostPages } from './cursorPagination';

const feedSnapshot = storedAnswerSchema(
  z.object({ pages: z.array(socialPostPage), pageParams: z.array(z.nullable(z.string())) }),
);
const feedRecord = accountRecord<KeptAnswer<PostPages>>(
  'vorna_discover_feed',
  recordBy(feedSnapshot),
);

/** Only the first page is stored for the next start; the others are loaded by scrolling. */
export const firstPageOf = ({ pages, pageParams }: PostPages): PostPages => ({
  pages: pages.slice(0, 1),
  pageParams: pageParams.slice(0, 1),
});

/** Deleted at the end of a session, so that the next user of this device can't read posts meant for few. */
const feedSnapshotRecord = withAccount(
  (me): StoredRecord<KeptAnswer<PostPages>> => {
    const record = feedRecord(me);
    return { ...record, write: ({ of, data }) => record.write({ of, data: firstPageOf(data) }) };
  },
  (record) =>
    void record
      .remove()
      .catch((error: unknown) => console.warn('[discover] feed not removed', error)),
);

// The persister gets all pages together, though its type has a single one.
export const feedPersister = storedQueryPersister(feedSnapshotRecord) as unknown as QueryPersister<
  SocialCursorPage<SocialPost>,
  string[],
  Cursor
>;
