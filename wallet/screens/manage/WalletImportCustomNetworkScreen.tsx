import { useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { StyleSheet, Text, TextInput, View, type TextInputProps } from 'react-native';
import {
  importUserToken,
  walletTokensKey,
  type TokenImport,
} from '@/foundation/api/wallet/balances';
import { useTexts, type PlainTextKey } from '@/foundation/i18n/texts';
import { useLeave } from '@/foundation/navigation/useLeave';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Button } from '@/foundation/ui/Button';
import { Icon } from '@/foundation/ui/Icon';
import { ListGroup } from '@/foundation/ui/ListRow';
import { Page } from '@/foundation/ui/page/Page';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { useAction } from '@/foundation/ui/useAction';
import { readTokenDecimals } from '@/wallet/core/chain/tokenDecimals';
import { EMPTY_IMPORT, readImportForm, type ImportForm } from './importForm';

interface Field {
  name: keyof ImportForm;
  label: PlainTextKey;
  placeholder: PlainTextKey;
  inputMode?: TextInputProps['inputMode'];
  isOptional?: boolean;
}

const FIELDS: Field[] = [
  {
    name: 'name',
    label: 'wallet.importCustomNetworkName',
    placeholder: 'wallet.importCustomNetworkNamePlaceholder',
  },
  {
    name: 'rpcUrl',
    label: 'wallet.importCustomNetworkRpc',
    placeholder: 'wallet.importCustomNetworkRpcPlaceholder',
    inputMode: 'url',
  },
  {
    name: 'chainId',
    label: 'wallet.importCustomNetworkChainId',
    placeholder: 'wallet.importCustomNetworkChainIdPlaceholder',
    inputMode: 'numeric',
  },
  {
    name: 'symbol',
    label: 'wallet.importCustomNetworkSymbol',
    placeholder: 'wallet.importCustomNetworkSymbolPlaceholder',
  },
  {
    name: 'tokenAddress',
    label: 'wallet.importCustomNetworkTokenAddress',
    placeholder: 'wallet.importCustomNetworkTokenAddressPlaceholder',
  },
  {
    name: 'explorerUrl',
    label: 'wallet.importCustomNetworkExplorer',
    placeholder: 'wallet.importCustomNetworkExplorerPlaceholder',
    inputMode: 'url',
    isOptional: true,
  },
];

/** Brings a token into the wallet that it doesn't list by itself. */
export function WalletImportCustomNetworkScreen() {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const leave = useLeave();
  const client = useQueryClient();
  const [form, setForm] = useState(EMPTY_IMPORT);
  const token = readImportForm(form);
  const saving = useAction(async (wanted: TokenImport) => {
    // Where no node tells, the server has to read them.
    const read = () => readTokenDecimals(wanted, form.rpcUrl).catch(() => undefined);
    await importUserToken({ ...wanted, decimals: wanted.decimals ?? (await read()) });
    void client.invalidateQueries({ queryKey: walletTokensKey });
    showToast({ type: 'success', text1: t('wallet.importCustomNetworkSuccess') });
    leave();
  }, 'wallet.importCustomNetworkFailed');
  return (
    <Page
      title={t('wallet.importCustomNetworkTitle')}
      footer={
        <Button
          label={t('wallet.importCustomNetworkConfirm')}
          disabled={!token}
          loading={saving.isRunning}
          onPress={() => token && void saving.run(token)}
        />
      }
    >
      <View style={[styles.warning, { backgroundColor: theme.v9.gold }]}>
        <Icon name="warning-outline" size={20} color={theme.v9.outgo} />
        <Text style={[common.subText, styles.warningText, { color: theme.v9.textTitle }]}>
          {t('wallet.importCustomNetworkWarning')}
        </Text>
      </View>
      <ListGroup>
        {FIELDS.map(({ name, label, placeholder, inputMode, isOptional }) => (
          <View key={name} style={styles.field}>
            <Text style={common.subText}>
              {t(label)} {isOptional && t('wallet.importCustomNetworkOptional')}
            </Text>
            <TextInput
              aria-label={t(label)}
              autoCapitalize="none"
              autoCorrect={false}
              editable={!saving.isRunning}
              inputMode={inputMode}
              placeholder={t(placeholder)}
              placeholderTextColor={theme.v9.textSub}
              value={form[name]}
              onChangeText={(text) => setForm((known) => ({ ...known, [name]: text }))}
              style={[common.bodyText, styles.input]}
            />
          </View>
        ))}
      </ListGroup>
    </Page>
  );
}

const styles = StyleSheet.create({
  warning: { flexDirection: 'row', gap: 10, padding: 12, borderRadius: 12 },
  warningText: { flex: 1 },
  field: { paddingHorizontal: 16, paddingTop: 10 },
  input: { minHeight: 40, paddingHorizontal: 0, paddingVertical: 8, outlineWidth: 0 },
});
