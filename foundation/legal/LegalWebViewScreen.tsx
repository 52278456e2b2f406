import { useNavigation } from '@react-navigation/native';
import type { ScreenProps } from '@/foundation/navigation/routes';
import { LegalWebViewPanel } from './LegalWebViewPanel';

export function LegalWebViewScreen({ route: { params } }: ScreenProps<'LegalWebView'>) {
  const navigation = useNavigation();
  return (
    <LegalWebViewPanel title={params.title} url={params.url} onClose={() => navigation.goBack()} />
  );
}
