import { ApiError } from '@/foundation/api/apiError';
import { errorText } from '@/foundation/errors/errorText';
import { t, type PlainTextKey } from '@/foundation/i18n/texts';

type Call = 'create' | 'claim';

/** The same code means one thing to whoever gives and another to whoever takes. */
const BY_CALL: Record<Call, Partial<Record<number, PlainTextKey>>> = {
  create: {},
  claim: {
    400: 'assets.redpacket.errorNoWallet',
    404: 'assets.redpacket.errorNotFound',
    409: 'assets.redpacket.errorAlreadyClaimed',
    410: 'assets.redpacket.errorGone',
    422: 'assets.redpacket.errorForbidden',
  },
};

export function redpacketErrorText(error: unknown, call: Call): string {
  const known = error instanceof ApiError ? BY_CALL[call][error.code] : undefined;
  if (known) return t(known);
  if (error instanceof ApiError && /gas service fee is not configured/i.test(error.message)) {
    return t('assets.redpacket.errorGasNotConfigured');
  }
  return errorText(error, 'assets.redpacket.errorGeneric');
}
