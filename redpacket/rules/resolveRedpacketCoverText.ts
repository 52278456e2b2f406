import type { Translate } from '@/foundation/i18n/texts';

/** The default greeting is shown in the reader's language, whoever sent it. */
export const resolveRedpacketCoverText = (text: string, t: Translate): string =>
  /^(恭喜发财|best wishes)?$/i.test(text.trim()) ? t('assets.redpacket.coverDefault') : text.trim();
