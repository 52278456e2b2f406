import type { Translate } from '@/foundation/i18n/texts';
import { DELETED_ACCOUNT } from '@/platform/im/constants';

/** What somebody calls themselves, for the reader. */
export const shownNick = (nick: string, t: Translate): string =>
  nick === DELETED_ACCOUNT ? t('Conversation.DELETED') : nick;

/** Who has written a message: their name in the group, their own, else their id. */
export const senderNameOf = (
  { nameCard, nick, from }: { nameCard: string; nick: string; from: string },
  t: Translate,
): string => nameCard.trim() || shownNick(nick, t).trim() || from;
