import { Image } from 'expo-image';
import { useRef } from 'react';
import { StyleSheet, Text, TextInput, View } from 'react-native';
import envelope from '@/assets/redpacket/closed.svg';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import { amountSize } from '@/wallet/core/assets/amountSize';
import { formatAvailable } from '@/wallet/core/assets/format';
import { validateAmount, normalizeAmountInput } from '@/wallet/screens/paying/amount';
import { FieldRow } from './FieldRow';
import {
  hasCount,
  normalizeRedpacketCountInput,
  type RedpacketDraft,
  type RedpacketForm,
} from './sendForm';

const LONGEST_COVER = 30;

export type Choice = 'tokens' | 'recipients';

interface RedpacketFieldsProps {
  form: RedpacketForm;
  /** In the place of the token, until there is one. */
  withoutToken: string;
  isLocked: boolean;
  onChange(part: Partial<RedpacketDraft>): void;
  onChoose(what: Choice): void;
  onSubmit(): void;
}

/** The fields of a new red packet: token, amount, number of shares or receiver, and greeting. */
export function RedpacketFields(props: RedpacketFieldsProps) {
  const { form, withoutToken, isLocked, onChange, onChoose, onSubmit } = props;
  const { type, token, amount, count, cover, recipient, memberCount } = form;
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const countField = useRef<TextInput>(null);
  const coverField = useRef<TextInput>(null);
  const isTooMany = memberCount !== undefined && Number(count) > memberCount;
  return (
    <>
      <ListGroup>
        <ListRow
          title={t('assets.redpacket.tokenLabel')}
          subtitle={
            token?.balance
              ? `${t('assets.transferAvailableBalance')}: ${formatAvailable(token.balance)}`
              : undefined
          }
          value={token?.symbol ?? withoutToken}
          chevron
          disabled={isLocked}
          onPress={() => onChoose('tokens')}
        />
        <FieldRow
          label={t('assets.redpacket.amountLabel')}
          autoFocus
          inputMode="decimal"
          placeholder="0.00"
          readOnly={isLocked}
          returnKeyType="next"
          value={amount}
          onChangeText={(typed) => onChange({ amount: normalizeAmountInput(amount, typed) })}
          onSubmitEditing={() => (countField.current ?? coverField.current)?.focus()}
        />
        {hasCount(form) && (
          <FieldRow
            ref={countField}
            label={t('assets.redpacket.countLabel')}
            inputMode="numeric"
            placeholder={t('assets.redpacket.countPlaceholder')}
            readOnly={isLocked}
            returnKeyType="next"
            value={count}
            onChangeText={(typed) => onChange({ count: normalizeRedpacketCountInput(typed) })}
            onSubmitEditing={() => coverField.current?.focus()}
          />
        )}
        {type === 'exclusive' && (
          <ListRow
            title={t('assets.redpacket.targetUserLabel')}
            value={recipient?.displayName ?? t('assets.redpacket.pickRecipientHint')}
            chevron
            disabled={isLocked}
            onPress={() => onChoose('recipients')}
          />
        )}
      </ListGroup>
      <AmountNotice form={form} />
      {hasCount(form) && memberCount !== undefined ? (
        <Text style={[common.cardHint, isTooMany && { color: theme.v9.dangerText }]}>
          {t('assets.redpacket.countMemberHint', { count: memberCount })}
        </Text>
      ) : null}
      <Text style={common.fieldLabel}>{t('assets.redpacket.coverLabel')}</Text>
      <TextInput
        ref={coverField}
        aria-label={t('assets.redpacket.coverLabel')}
        maxLength={LONGEST_COVER}
        placeholder={t('assets.redpacket.coverDefault')}
        placeholderTextColor={theme.v9.textSub}
        readOnly={isLocked}
        returnKeyType="send"
        value={cover}
        onChangeText={(typed) => onChange({ cover: typed })}
        onSubmitEditing={onSubmit}
        style={common.input}
      />
      <View style={styles.total}>
        <Image aria-hidden source={envelope} style={styles.picture} />
        <Text numberOfLines={1} style={[common.titleLg, amountSize(amount || '0.00', 40)]}>
          {amount || '0.00'}
        </Text>
        <Text style={common.subText}>{token?.symbol}</Text>
      </View>
    </>
  );
}

function AmountNotice({ form: { amount, token } }: { form: RedpacketForm }) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const problem = token && validateAmount(amount, token);
  const notice =
    (problem === 'unclear' && t('walletError.unclearAmount')) ||
    (problem === 'exceedsBalance' && t('assets.redpacket.walletBalanceInsufficient')) ||
    (problem === 'tooFine' && t('walletError.tooManyDecimals', { decimals: token?.decimals ?? 0 }));
  if (!notice) return null;
  return (
    <Text role="alert" style={[common.cardHint, { color: theme.v9.dangerText }]}>
      {notice}
    </Text>
  );
}

const styles = StyleSheet.create({
  total: { alignItems: 'center', paddingTop: 12, gap: 4 },
  picture: { width: 96, height: 120 },
});
