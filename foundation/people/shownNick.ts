import type { Translate } from '@/foundation/i18n/texts';
import { DELETED_ACCOUNT } from '@/platform/im/constants';

/** What somebody calls themselves, for the reader. */
export const shownNick = (nick: string, t: Translate): string =>
  nick === DELETED_ACCOUNT ? t('Conversation.DELETED') : nick;
