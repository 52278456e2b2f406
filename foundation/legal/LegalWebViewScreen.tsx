import { LegalWebViewPanel } from './LegalWebViewPanel';

interface LegalWebViewScreenProps {
  navigation: { goBack: () => void };
  route: { params: { title: string; url: string } };
}

export function LegalWebViewScreen({ navigation, route: { params } }: LegalWebViewScreenProps) {
  return (
    <LegalWebViewPanel title={params.title} url={params.url} onClose={() => navigation.goBack()} />
  );
}
