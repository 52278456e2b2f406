import type { TeardownSteps } from '@/foundation/session/teardown';

/** What each room ends with the session. The order is the session's own. */
export const teardownSteps: TeardownSteps = {
  push: async () => (await import('@/chat/session/pushRegistration')).unregisterTencentPush,
  im: async () => (await import('@/chat/session/imSession')).logoutTencentIM,
};
