import type { Screens } from '@/foundation/navigation/routes';
import { lazyScreen } from '@/foundation/navigation/lazyScreen';

/** The pages of this room, by their routes. */
export const moderationScreens = {
  HelpFeedback: lazyScreen(
    async () => (await import('./help/HelpFeedbackScreen')).HelpFeedbackScreen,
  ),
  CustomerService: lazyScreen(
    async () => (await import('./help/CustomerServiceScreen')).CustomerServiceScreen,
  ),
  ReportRestricted: lazyScreen(
    async () => (await import('./help/ReportRestrictedScreen')).ReportRestrictedScreen,
  ),
  NotificationCenter: lazyScreen(
    async () => (await import('./help/NotificationCenterScreen')).NotificationCenterScreen,
  ),
  PenaltyNotice: lazyScreen(
    async () => (await import('./appeals/PenaltyNoticeScreen')).PenaltyNoticeScreen,
  ),
  ViolationRecords: lazyScreen(
    async () => (await import('./appeals/ViolationRecordsScreen')).ViolationRecordsScreen,
  ),
  AppealSubmit: lazyScreen(
    async () => (await import('./appeals/AppealSubmitScreen')).AppealSubmitScreen,
  ),
  AppealResult: lazyScreen(
    async () => (await import('./appeals/AppealResultScreen')).AppealResultScreen,
  ),
  AccountAppeal: lazyScreen(
    async () => (await import('./account/AccountAppealScreen')).AccountAppealScreen,
  ),
} satisfies Screens;
