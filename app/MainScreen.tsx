import { MainTabs } from './navigation/MainTabs';

/** What a signed-in user lives in. */
export function MainScreen() {
  return <MainTabs />;
}
