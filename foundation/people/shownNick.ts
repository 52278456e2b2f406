import type { Translate } from '@/foundation/i18n/texts';
import { DELETED_ACCOUNT } from '@/platform/im/constants';

/** A nickname as it is shown: that of deleted accounts is translated. */
export const shownNick = (nick: string, t: Translate): string =>
  nick === DELETED_ACCOUNT ? t('Conversation.DELETED') : nick;

/** The sender's name: in the group, else their nickname, else their id. */
export const senderNameOf = (
  { nameCard, nick, from }: { nameCard: string; nick: string; from: string },
  t: Translate,
): string => nameCard.trim() || shownNick(nick, t).trim() || from;
