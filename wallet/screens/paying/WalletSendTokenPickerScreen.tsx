import { useNavigation } from '@react-navigation/native';
import { useTexts } from '@/foundation/i18n/texts';
import { ListPage } from '@/foundation/ui/lists/ListPage';
import { PaymentTokenList } from './PaymentTokenList';

/** The first step of a payment from the wallet; choosing the receiver comes next. */
export function WalletSendTokenPickerScreen() {
  const t = useTexts();
  const navigation = useNavigation();
  return (
    <ListPage title={t('assets.chatTransferPickToken')}>
      <PaymentTokenList onChoose={(token) => navigation.navigate('TransferFriendPicker', token)} />
    </ListPage>
  );
}
