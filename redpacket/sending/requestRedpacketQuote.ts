/*
 * Turns a filled form into a request for a red packet and returns the service's quote. Token and
 * count are checked before the call, the balance after it.
 */
import {
  createRedpacket,
  type RedpacketChat,
  type RedpacketCreateQuote,
} from '@/foundation/api/redpackets';
import { getUserProfileById } from '@/foundation/api/account/people';
import { AppError } from '@/foundation/errors/appError';
import { t } from '@/foundation/i18n/texts';
import { validateAmount } from '@/wallet/screens/paying/amount';
import { parseRedpacketCount, type RedpacketForm } from './sendForm';

/** The service knows people by the number of their account. */
async function resolveExclusiveRedpacketCanonicalTargetUserId(userId: string): Promise<string> {
  const { id } = await getUserProfileById(userId);
  // A missing id becomes an empty text and fails the digits test, while ' 42 ' passes as 42.
  const number = String(id ?? '').trim();
  if (!/^\d+$/.test(number)) throw new AppError('noAccount', 'assets.redpacket.errorGeneric');
  return number;
}

export async function requestRedpacketQuote(
  form: RedpacketForm,
  chat: { chatId: string; chatType: RedpacketChat },
): Promise<RedpacketCreateQuote> {
  const { token, amount, recipient, isGroup } = form;
  const count = parseRedpacketCount(form);
  if (!token || !count) throw new AppError('incomplete', 'assets.redpacket.errorGeneric');
  // Outside a group the type is average whatever the form says, and a recipient left in the form
  // counts only for the exclusive type.
  const type = isGroup ? form.type : 'average';
  const target = type === 'exclusive' ? recipient : undefined;
  // An amount typed as '5.' goes out as '5'. Decimals of 0 are sent; only null is left out. The
  // account lookup ends before createRedpacket is called, so a failure there creates nothing.
  const quote = await createRedpacket({
    ...chat,
    from: token.fromAddress,
    chainId: token.chainId,
    tokenAddress: token.tokenAddress,
    amount: amount.replace(/\.$/, ''),
    count,
    type,
    coverText: form.cover.trim() || t('assets.redpacket.coverDefault'),
    ...(token.decimals !== null && { decimals: token.decimals }),
    ...(target && {
      targetUserId: await resolveExclusiveRedpacketCanonicalTargetUserId(target.userId),
      targetUserNickname: target.displayName.trim(),
    }),
  });
  // fundAmount is known only from the reply, so a form whose amount was within the balance can
  // still fail here.
  if (validateAmount(quote.fundAmount, token) === 'exceedsBalance') {
    throw new AppError('exceedsBalance', 'assets.redpacket.insufficientFundBalance');
  }
  return quote;
}
